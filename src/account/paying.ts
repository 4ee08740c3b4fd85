import { watch } from 'vue'
import { modal, storage, toast } from '@/kit'
import { type ApiReply, type BalanceReply, isAccepted } from '@/records'
import { doesOnce } from '@/server/repeats'
import { tellNoAnswer } from '@/server/request'
import { connections } from '@/server/webSocket'
import { closePurchase, isUnanswered, pendingRefusal, sendPurchase } from './consent'
import { inquireMoney } from './inquire'
import type { Fate, Means } from './means'
import { keepBalance, lastMove, moneyMoved } from './profile'

export interface Purchase<Reply> {
  /** Names it: after a loss the same again is another try, not another purchase. */
  readonly what: string
  /** Chosen by the player: another one is another request, though it may be the same wish. */
  readonly amount?: number
  readonly means: Means
  /** Hands the id on. What may be paid with gold diamonds has a name that tells all of it. */
  readonly send: (requestId: string) => Promise<Reply>
  /** Where the player sees whether he has it. */
  readonly look: string
  /** Tells him that it was paid, when only a later purchase has found it out. */
  readonly late: () => unknown
}

/** The reply. Where it was lost, nothing but the success is known. */
type Paid<Reply> = ApiReply & Partial<Reply> & { readonly isLost?: true }
const paid = { error: { errno: 200, errmsg: '', usermsg: '' }, isLost: true } as const

const requestOf = ({ what, amount }: Pick<Purchase<unknown>, 'what' | 'amount'>) =>
  amount === undefined ? what : `${what} ${amount}`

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

const hasCostNothing = async (doubt: Doubt) =>
  !!(await lookAnew(doubt)) && doubt.means.left() === doubt.before

const end = (key: string, doubt: Doubt, isPaid: boolean) => {
  doubts.delete(key)
  doubt.isPaid = isPaid
  if (isPaid) closePurchase(requestOf(doubt))
}

/** He wanted another one, and has only heard of the one before: the next tap buys. */
const tellEarlier = ({ late }: Purchase<ApiReply>): undefined => {
  late()
  toast('上次已经成功，这次没有重复提交', { duration: 3000 })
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
    end(key, doubt, fate === 'paid')
    if (!doubt.isPaid) continue
    if (isRepeated) return 'paid'
    doubt.late()
  }
  // Another tap has found it out while this one waited.
  return !repeated?.isPaid
}

let lastTurn: Promise<unknown> = Promise.resolve()

/** Tells of what was paid while there was no line. What seems unpaid may still be booked. */
const settleDoubts = async () => {
  for (const [key, doubt] of doubts) {
    if (doubt.uId !== storage.get('uid') || doubt.isDark) continue
    const fate = await lookAnew(doubt)
    if (doubt.uId !== storage.get('uid')) return
    if (!fate) return settleLater()
    doubt.isDark = fate === 'unknown'
    if (fate !== 'paid') continue
    end(key, doubt, true)
    doubt.late()
  }
}
/** In turn: money that a purchase moves meanwhile would prove nothing. */
const settle = () => void (lastTurn = lastTurn.then(settleDoubts).catch(() => {}))
watch(connections, settle)

/** A line that is away for a short time doesn't cut the connection. ms */
const pause = 5000
let nextTry: ReturnType<typeof setTimeout> | undefined
const settleLater = () => {
  clearTimeout(nextTry)
  nextTry = setTimeout(settle, pause)
}

const carryOut = async <Reply extends ApiReply>(
  purchase: Purchase<Reply>,
  uId: unknown,
  key: string,
  repeated?: Doubt,
): Promise<Paid<Reply> | undefined> => {
  const isGone = () => storage.get('uid') !== uId
  if (isGone()) return
  const { means, send } = purchase
  const request = requestOf(purchase)
  const refusal = !repeated && (await pendingRefusal(request, means.price))
  if (isGone()) return
  if (refusal) return refusal as Paid<Reply>
  const goesOn = await clearDoubts(uId, repeated)
  if (goesOn === 'paid' && repeated && repeated.amount !== purchase.amount)
    return tellEarlier(repeated)
  if (goesOn !== true) return goesOn ? (paid as Paid<Reply>) : undefined

  if (means.left() === undefined) await means.ask().catch(() => {})
  if (isGone()) return
  const before = means.left()
  moneyMoved()
  const doubt: Doubt = { ...purchase, uId, before, move: lastMove() }
  const isRepeat = isUnanswered(request)
  const reply = await sendPurchase(request, send, means.price).catch(() => undefined)
  if (isGone()) return
  if (reply) {
    moneyMoved()
    const { coinNum, goldCoinNum } = reply as Partial<BalanceReply>
    // The answer to an earlier try names the balance of that time.
    if (isRepeat || coinNum === undefined || goldCoinNum === undefined) void inquireMoney()
    else keepBalance({ coinNum, goldCoinNum })
    // A server that does everything again has done this, too, though it may book it later.
    const mayBeOld = isRepeat && isAccepted(reply) && doesOnce('api')
    const isOld = mayBeOld && (await hasCostNothing(doubt))
    if (isGone()) return
    return isOld ? tellEarlier(purchase) : reply
  }

  const fate = await lookAnew(doubt)
  if (isGone()) return
  if (fate === 'paid') {
    closePurchase(request)
    return paid as Paid<Reply>
  }
  doubt.isDark = fate === 'unknown'
  doubts.set(key, doubt)
  if (!fate) settleLater()
  if (fate === 'unpaid') tellNoAnswer()
  else tellDoubt(doubt)
}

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
