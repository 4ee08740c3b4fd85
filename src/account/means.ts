import { $API } from '@/api'
import { type ApiReply, isAccepted } from '@/records'
import { knownDiamonds, knownWealth, loadProfile, ownProfile } from './profile'

/** What became of a payment whose answer was lost. */
export type Outcome = 'paid' | 'unpaid' | 'unknown'
/** Compares what there was when the request went out with what there is now. */
type Judge = (before: number, now: number) => Outcome

/** What pays, and how a fresh look at it tells whether it has paid. */
export interface Means {
  /** How much there is; nothing while what the phone knows may be old. */
  readonly amountLeft: () => number | undefined
  /** Asks for it anew; rejects without an answer. */
  readonly reload: () => Promise<unknown>
  readonly judge: Judge
  /** As the player has read it, in blue diamonds. */
  readonly price?: number
}

const isSame = (a: number, b: number) => Math.abs(a - b) < 0.001

/** Less by exactly the price: anything else may have other reasons. */
const exactly =
  (price: number): Judge =>
  (before, now) => {
    if (isSame(now, before)) return 'unpaid'
    return isSame(now, before - price) ? 'paid' : 'unknown'
  }

/** The own record names all of it. */
const money = {
  async reload() {
    if (!(await loadProfile())) throw new Error('the balance was refused')
  },
}

/** Goods, gifts, packs and the wheel. */
export const diamonds = (price: number): Means => ({
  ...money,
  amountLeft: knownDiamonds,
  judge: exactly(price),
  price,
})

/** Exchanged at once. */
export const wealth = (amount: number): Means => ({
  ...money,
  amountLeft: knownWealth,
  judge: exactly(amount),
})

/** Paid out in money: the same wealth as before may still be booked later. */
export const withdrawal: Means = {
  ...money,
  amountLeft: knownWealth,
  judge: (before, now) => (now < before ? 'paid' : 'unknown'),
}

/** A figure that only its own question tells: it is asked for before each payment, too. */
const countedMeans = (count: () => Promise<number>, judge: Judge): Means => {
  let left: number | undefined
  return { amountLeft: () => left, reload: async () => void (left = await count()), judge }
}

const accepted = <Reply extends ApiReply>(reply: Reply) => {
  if (!isAccepted(reply)) throw new Error('the question was refused')
  return reply
}

/** Some of the gifts in the own bag. */
export const bagGift = (giftId: number, count: number) =>
  countedMeans(async () => {
    const { giftList = [] } = accepted(await $API.game.userGiftBag())
    return Number(giftList.find(({ gift_id }) => gift_id === giftId)?.surplus_num ?? 0)
  }, exactly(count))

/** One draw of a festival. Its tasks may give new ones meanwhile. */
export const draws = (ask: () => Promise<ApiReply & { readonly surplusRaffleCount?: number }>) =>
  countedMeans(
    async () => Number(accepted(await ask()).surplusRaffleCount ?? 0),
    (before, now) => {
      if (now === before) return 'unpaid'
      return now < before ? 'paid' : 'unknown'
    },
  )

/** A family of one's own: the record names it, and it has cost diamonds. */
export const founding = (price: number): Means => {
  const family = () => ownProfile()?.userBase.family_id
  const old = family()
  return {
    ...diamonds(price),
    judge(before, now) {
      if (family() === old) return isSame(now, before) ? 'unpaid' : 'unknown'
      return now < before ? 'paid' : 'unknown'
    },
  }
}
