import type { MixedPaymentOffer } from '../src/records'
import { now } from './clock'
import { type Player, Refusal } from './world'

/** Number of diamonds that one gold diamond replaces. */
const goldRate = 10

/** Time to accept an offer to pay with gold diamonds, by repeating the refused purchase, in ms. */
const offerLifetime = 60_000
const goldOffers = new WeakMap<
  Player,
  { readonly what: string; readonly neededGold: number; readonly until: number }
>()
const agreedToGold = new WeakSet<Player>()

/**
 * Takes the price from the player's balance, or throws a refusal. If diamonds are missing, but gold
 * diamonds suffice, the refusal offers to use gold diamonds. The player accepts by repeating the
 * purchase; later purchases then use gold diamonds without asking. `what` identifies the purchase,
 * so that buying something else doesn't accept the offer.
 */
export function charge(player: Player, what: string, price: number, gold = 0): void {
  const asset = player.record.userAsset
  const missing = Math.max(0, price - asset.coinNum)
  const neededGold = Math.ceil(missing / goldRate)
  if (asset.goldCoinNum < gold + neededGold) throw new Refusal(433, '余额不足，请充值')
  if (neededGold) {
    const offer = goldOffers.get(player)
    const isConfirmed =
      offer?.what === what && neededGold <= offer.neededGold && now() < offer.until
    if (!agreedToGold.has(player) && !isConfirmed) {
      goldOffers.set(player, { what, neededGold, until: now() + offerLifetime })
      throw new Refusal(435, '钻石不足，可使用金钻混合支付', {
        surplusNormalCoin: missing,
        needTransGoldCoinNums: neededGold,
      } satisfies MixedPaymentOffer)
    }
    agreedToGold.add(player)
  }
  asset.goldCoinNum -= gold + neededGold
  asset.coinNum += neededGold * goldRate - price
}
