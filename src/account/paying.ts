import { $API } from '@/api'
import { modal, storage, toast } from '@/kit'
import { type ApiReply, type BalanceReply, isAccepted } from '@/records'
import { tellNoAnswer } from '@/server/request'
import { inquireMoney } from './inquire'
import {
  keepBalance,
  knownDiamonds,
  knownWealth,
  lastMove,
  loadProfile,
  moneyMoved,
  ownProfile,
} from './profile'

/** What became of a payment whose answer was lost. */
type Fate = 'paid' | 'unpaid' | 'unknown'
/** Compares what there was when the request went out with what there is now. */
type Judge = (before: number, now: number) => Fate

/** What pays, and how a fresh look at it tells whether it has paid. */
export interface Means {
  /** How much there is; nothing while what the phone knows may be old. */
  readonly left: () => number | undefined
  /** Asks for it anew; rejects without an answer. */
  readonly ask: () => Promise<unknown>
  readonly judge: Judge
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
  async ask() {
    if (!(await loadProfile())) throw new Error('the balance was refused')
  },
}

/** Goods, gifts, packs and the wheel. */
export const diamonds = (price: number): Means => ({
  ...money,
  left: knownDiamonds,
  judge: exactly(price),
})

/** Exchanged at once. */
export const wealth = (amount: number): Means => ({
  ...money,
  left: knownWealth,
  judge: exactly(amount),
})

/** Paid out in money: the same wealth as before may still be booked later. */
export const withdrawal: Means = {
  ...money,
  left: knownWealth,
  judge: (before, now) => (now < before ? 'paid' : 'unknown'),
}

/** A figure that only its own question tells: it is asked for before each payment, too. */
const counted = (count: () => Promise<number>, judge: Judge): Means => {
  let left: number | undefined
  return { left: () => left, ask: async () => void (left = await count()), judge }
}

const answered = <Reply extends ApiReply>(reply: Reply) => {
  if (!isAccepted(reply)) throw new Error('the question was refused')
  return reply
}

/** Some of the gifts in the own bag. */
export const bagGift = (giftId: number, count: number) =>
  counted(async () => {
    const { giftList = [] } = answered(await $API.game.userGiftBag())
    return Number(giftList.find(({ gift_id }) => gift_id === giftId)?.surplus_num ?? 0)
  }, exactly(count))

/** One draw of a festival. Its tasks may give new ones meanwhile. */
export const draws = (ask: () => Promise<ApiReply & { readonly surplusRaffleCount?: number }>) =>
  counted(
    async () => Number(answered(await ask()).surplusRaffleCount ?? 0),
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

export interface Purchase<Reply> {
  /** Names it: after a loss the same again is another try, not another purchase. */
  readonly what: string
  readonly means: Means
  readonly send: () => Promise<Reply>
  /** Where the player sees whether he has it. */
  readonly look: string
  /** Tells him that it was paid, when only a later purchase has found it out. */
  readonly late: () => unknown
}

/** The reply. Where it was lost, nothing but the success is known. */
type Paid<Reply> = ApiReply & Partial<Reply> & { readonly isLost?: true }
const paid = { error: { errno: 200, errmsg: '', usermsg: '' }, isLost: true } as const

/** A purchase whose answer was lost, with what there was when it went out. */
interface Doubt extends Purchase<ApiReply> {
  readonly uId: unknown
  readonly before: number | undefined
  /** Once something else has moved money, a fresh look proves nothing. */
  readonly move: number
  /** A fresh look told nothing: only the player can say whether to try again. */
  isDark?: boolean
  isPaid?: boolean
}

/** By account and purchase: they outlive the page on which it was made. */
const doubts = new Map<string, Doubt>()

/** What a fresh look tells; nothing without an answer. */
const lookAnew = async ({ means, before, move }: Doubt): Promise<Fate | undefined> => {
  try {
    await means.ask()
  } catch {
    return
  }
  const now = means.left()
  const isClear = before !== undefined && now !== undefined && lastMove() === move
  return isClear ? means.judge(before, now) : 'unknown'
}

const tellDoubt = ({ look }: Doubt) => toast(`没有收到回复，请查看${look}`, { duration: 3000 })

const mayRepeat = ({ look }: Doubt) =>
  modal({
    title: '提示',
    content: `上次没有收到回复，可能已经成功。请先查看${look}，仍要继续吗？`,
    confirmText: '继续',
  })

/**
 * Finds out what became of earlier purchases, for a server may book late. Tells whether the present
 * one goes on: not when it only repeats one that has been paid.
 */
const clearDoubts = async (uId: unknown, repeated?: Doubt): Promise<boolean | 'paid'> => {
  for (const [key, doubt] of doubts) {
    const isRepeated = doubt === repeated
    if (doubt.uId !== uId || (doubt.isDark && !isRepeated)) continue
    const fate = await lookAnew(doubt)
    if (!fate) {
      if (isRepeated) tellDoubt(doubt)
      else tellNoAnswer()
      return false
    }
    doubt.isDark = fate === 'unknown'
    if (doubt.isDark && !isRepeated) continue
    if (doubt.isDark && !(await mayRepeat(doubt))) return false
    doubts.delete(key)
    doubt.isPaid = fate === 'paid'
    if (!doubt.isPaid) continue
    if (isRepeated) return 'paid'
    doubt.late()
  }
  // Another tap has found it out while this one waited.
  return !repeated?.isPaid
}

const carryOut = async <Reply extends ApiReply>(
  purchase: Purchase<Reply>,
  uId: unknown,
  key: string,
  repeated?: Doubt,
): Promise<Paid<Reply> | undefined> => {
  const isGone = () => storage.get('uid') !== uId
  const goesOn = await clearDoubts(uId, repeated)
  if (goesOn !== true) return goesOn ? (paid as Paid<Reply>) : undefined

  const { means, send } = purchase
  if (means.left() === undefined) await means.ask().catch(() => {})
  if (isGone()) return
  const before = means.left()
  moneyMoved()
  const doubt: Doubt = { ...purchase, uId, before, move: lastMove() }
  const reply = await send().catch(() => undefined)
  if (isGone()) return
  if (reply) {
    moneyMoved()
    const { coinNum, goldCoinNum } = reply as Partial<BalanceReply>
    if (coinNum === undefined || goldCoinNum === undefined) void inquireMoney()
    else keepBalance({ coinNum, goldCoinNum })
    return reply
  }

  const fate = await lookAnew(doubt)
  if (isGone()) return
  if (fate === 'paid') return paid as Paid<Reply>
  doubt.isDark = fate === 'unknown'
  doubts.set(key, doubt)
  if (fate === 'unpaid') tellNoAnswer()
  else tellDoubt(doubt)
}

let lastTurn: Promise<unknown> = Promise.resolve()

/**
 * The one way to pay with what the game server keeps. Purchases go out one after the other. Gives the
 * reply; one that is lost counts as accepted where a fresh look proves that it was paid. Otherwise
 * there is none, and the player has been told what is known. Never rejects.
 */
export const pay = <Reply extends ApiReply>(
  purchase: Purchase<Reply>,
): Promise<Paid<Reply> | undefined> => {
  const uId = storage.get('uid')
  const key = `${uId} ${purchase.what}`
  const repeated = doubts.get(key)
  const turn = lastTurn.then(() => carryOut(purchase, uId, key, repeated))
  lastTurn = turn.catch(() => {})
  return turn
}
