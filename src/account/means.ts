import { $API } from '@/api'
import { type ApiReply, isAccepted } from '@/records'
import { knownDiamonds, knownWealth, loadProfile, ownProfile } from './profile'

/** Result of a payment whose reply was lost. */
export type Outcome = 'paid' | 'unpaid' | 'unknown'
/** Decides whether a payment has succeeded, normally by the balances before the request and now. */
type OutcomeRule = (before: number, now: number) => Outcome

/**
 * Means of payment, e.g. diamonds or gifts in the player's bag. After a lost reply, the balance
 * (the number left) normally shows whether the player has paid.
 */
export interface Means {
  /** Returns the known balance; undefined if it wasn't loaded yet or may be out of date. */
  readonly amountLeft: () => number | undefined
  /** Reloads the balance. Rejects if it doesn't arrive. */
  readonly reload: () => Promise<unknown>
  readonly outcomeOf: OutcomeRule
  /** Price in blue diamonds that the player has read. */
  readonly price?: number
}

const isSame = (a: number, b: number) => Math.abs(a - b) < 0.001

/** Rule for a payment of `price`. After any other balance change, the outcome is unknown. */
const exactly =
  (price: number): OutcomeRule =>
  (before, now) => {
    if (isSame(now, before)) return 'unpaid'
    return isSame(now, before - price) ? 'paid' : 'unknown'
  }

/** `reload` for balances that are in the player's profile, i.e. diamonds and wealth. */
const profileReload = {
  async reload() {
    if (!(await loadProfile())) throw new Error('the server has refused the balance')
  },
}

/** Blue and gold diamonds. */
export const diamonds = (price: number): Means => ({
  ...profileReload,
  amountLeft: knownDiamonds,
  outcomeOf: exactly(price),
  price,
})

/** Wealth that is exchanged for gold diamonds. The server books that at once. */
export const wealth = (amount: number): Means => ({
  ...profileReload,
  amountLeft: knownWealth,
  outcomeOf: exactly(amount),
})

/** Wealth paid out in money. The server may book that late: an unchanged balance proves nothing. */
export const withdrawal: Means = {
  ...profileReload,
  amountLeft: knownWealth,
  outcomeOf: (before, now) => (now < before ? 'paid' : 'unknown'),
}

/** Means whose balance isn't in the player's profile, so it must be loaded before each payment. */
const countedMeans = (count: () => Promise<number>, outcomeOf: OutcomeRule): Means => {
  let left: number | undefined
  return { amountLeft: () => left, reload: async () => void (left = await count()), outcomeOf }
}

const accepted = <Reply extends ApiReply>(reply: Reply) => {
  if (!isAccepted(reply)) throw new Error('the server has refused the request')
  return reply
}

/** Gifts in the player's bag. */
export const bagGift = (giftId: number, count: number) =>
  countedMeans(async () => {
    const { giftList = [] } = accepted(await $API.game.userGiftBag())
    return Number(giftList.find(({ gift_id }) => gift_id === giftId)?.surplus_num ?? 0)
  }, exactly(count))

/** Draws left in a festival. The player may earn more of them, so any decrease proves a payment. */
export const draws = (ask: () => Promise<ApiReply & { readonly surplusRaffleCount?: number }>) =>
  countedMeans(
    async () => Number(accepted(await ask()).surplusRaffleCount ?? 0),
    (before, now) => {
      if (now === before) return 'unpaid'
      return now < before ? 'paid' : 'unknown'
    },
  )

/** Diamonds for founding a family. If a reply is lost, the profile shows if the family exists. */
export const newFamily = (price: number): Means => {
  const family = () => ownProfile()?.userBase.family_id
  const old = family()
  return {
    ...diamonds(price),
    outcomeOf(before, now) {
      if (family() === old) return isSame(now, before) ? 'unpaid' : 'unknown'
      return now < before ? 'paid' : 'unknown'
    },
  }
}
