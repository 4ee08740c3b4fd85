import type { MixedPaymentOffer } from '../src/records'
import { now } from './clock'
import { type Player, Refusal } from './world'

/** Diamonds that one gold diamond makes up for. */
const goldRate = 10

/** Whoever closes the offer and buys something later has agreed to nothing. ms */
const offerTime = 60_000
const offered = new WeakMap<
  Player,
  { readonly what: string; readonly makeUp: number; readonly until: number }
>()
const agreed = new WeakSet<Player>()

/**
 * Takes the price or refuses. Gold diamonds make up for missing diamonds once the player has
 * confirmed it, which he does by repeating a purchase that was refused with the offer. `what` names
 * the purchase: another one of the same price is no repeat.
 */
export function charge(player: Player, what: string, price: number, gold = 0): void {
  const asset = player.record.userAsset
  const missing = Math.max(0, price - asset.coinNum)
  const makeUp = Math.ceil(missing / goldRate)
  if (asset.goldCoinNum < gold + makeUp) throw new Refusal(433, '余额不足，请充值')
  if (makeUp) {
    const offer = offered.get(player)
    const isConfirmed = offer?.what === what && makeUp <= offer.makeUp && now() < offer.until
    if (!agreed.has(player) && !isConfirmed) {
      offered.set(player, { what, makeUp, until: now() + offerTime })
      throw new Refusal(435, '钻石不足，可使用金钻混合支付', {
        surplusNormalCoin: missing,
        needTransGoldCoinNums: makeUp,
      } satisfies MixedPaymentOffer)
    }
    agreed.add(player)
  }
  asset.goldCoinNum -= gold + makeUp
  asset.coinNum += makeUp * goldRate - price
}
