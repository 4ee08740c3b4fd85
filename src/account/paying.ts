import { watch } from 'vue'
import { modal, storage, toast } from '@/kit'
import { type ApiReply, type BalanceReply, isAccepted } from '@/records'
import { recognisesRepeats } from '@/server/repeats'
import { toastNoReply } from '@/server/request'
import { connections } from '@/server/webSocket'
import { closePurchase, expectedRefusal, hasLostReply, sendPurchase } from './consent'
import { inquireMoney } from './inquire'
import type { Means, Outcome } from './means'
import { keepBalance, lastBalanceChange, noteBalanceChange } from './profile'

export interface Purchase<Reply> {
  /**
   * Name of the purchase. After a lost reply, the same name means a retry, not a new purchase. Keep
   * the name in updates of the app: phones store the server's offer to take gold diamonds under it.
   * If the name changed, the next tap could accept an old offer before the player is asked.
   */
  readonly what: string
  /**
   * Amount that the player has chosen. If a reply was lost, the same purchase with another amount
   * still counts as a retry.
   */
  readonly amount?: number
  readonly means: Means
  /**
   * Sends the request. If the player can pay with gold diamonds, `what` and `amount` together must
   * name everything that the request contains. Exception: a new family, see `bianji.vue`.
   */
  readonly send: (requestId: string) => Promise<Reply>
  /** Places where the player can see whether the purchase has succeeded. Messages name them. */
  readonly whereToCheck: string
  /** Called if the app finds out only later that the purchase has succeeded. */
  readonly onLateSuccess: () => unknown
}

/**
 * Reply to a purchase. If the reply was lost, but the balance proves the payment, `isLost` is true
 * and the other data is missing.
 */
type PaidReply<Reply> = ApiReply & Partial<Reply> & { readonly isLost?: true }
const paidWithoutReply = { error: { errno: 200, errmsg: '', usermsg: '' }, isLost: true } as const

const requestName = ({ what, amount }: Pick<Purchase<unknown>, 'what' | 'amount'>) =>
  amount === undefined ? what : `${what} ${amount}`

/** A purchase whose reply was lost. */
interface UnconfirmedPurchase extends Purchase<ApiReply> {
  readonly uId: unknown
  /** Balance before the request; undefined if it wasn't known. */
  readonly before: number | undefined
  /**
   * Value of `lastBalanceChange()` at the request. If the value is different now, the balance may
   * have changed for another reason, and doesn't show whether the player has paid.
   */
  readonly balanceChange: number
  /** Whether the last check left the outcome open. A retry may then ask whether to continue. */
  isUnclear?: boolean
  isPaid?: boolean
}

/**
 * Purchases without a reply, by account and `what`. The next purchase normally checks them first.
 */
const unconfirmed = new Map<string, UnconfirmedPurchase>()

const accountChanged = new Error('The account has changed')

/**
 * Resolves with the result of a step. Rejects with `accountChanged` if the buyer's account is no
 * longer signed in: the next player must neither read about the purchase nor pay for it.
 */
const unlessAccountChanged = async <T>(uId: unknown, step: Promise<T>): Promise<T> => {
  const result = await step
  if (storage.get('uid') !== uId) throw accountChanged
  return result
}

/** Reloads the balance, and returns whether the player has paid; undefined without a reply. */
const checkPaid = async ({
  means,
  before,
  balanceChange,
}: UnconfirmedPurchase): Promise<Outcome | undefined> => {
  try {
    await means.reload()
  } catch {
    return
  }
  const now = means.amountLeft()
  const isClear = before !== undefined && now !== undefined && lastBalanceChange() === balanceChange
  return isClear ? means.outcomeOf(before, now) : 'unknown'
}

const hasCostNothing = async (purchase: UnconfirmedPurchase) =>
  !!(await checkPaid(purchase)) && purchase.means.amountLeft() === purchase.before

const recordOutcome = (key: string, purchase: UnconfirmedPurchase, isPaid: boolean) => {
  unconfirmed.delete(key)
  purchase.isPaid = isPaid
  if (isPaid) closePurchase(requestName(purchase))
}

/** Tells the player that an earlier try has succeeded, and that this one has bought nothing. */
const reportEarlierSuccess = ({ onLateSuccess }: Purchase<ApiReply>): undefined => {
  onLateSuccess()
  toast('上次已经成功，这次没有重复提交', { duration: 3000 })
}

const reportLostReply = ({ whereToCheck }: UnconfirmedPurchase) =>
  toast(`没有收到回复，请查看${whereToCheck}`, { duration: 3000 })

const askToContinue = ({ whereToCheck }: UnconfirmedPurchase) =>
  modal({
    title: '提示',
    content: `上次没有收到回复，可能已经成功。请先查看${whereToCheck}，仍要继续吗？`,
    confirmText: '继续',
  })

/**
 * Checks the unconfirmed purchases again: the server may have booked them late. Resolves with
 * whether the new purchase may be sent; "paid" if the repeated purchase turns out to be paid.
 */
const checkEarlierPurchases = async (
  uId: unknown,
  repeated?: UnconfirmedPurchase,
): Promise<boolean | 'paid'> => {
  for (const [key, earlier] of unconfirmed) {
    const isRepeated = earlier === repeated
    if (earlier.uId !== uId || (earlier.isUnclear && !isRepeated)) continue
    const outcome = await unlessAccountChanged(uId, checkPaid(earlier))
    if (!outcome) {
      if (isRepeated) reportLostReply(earlier)
      else toastNoReply()
      return false
    }
    earlier.isUnclear = outcome === 'unknown'
    if (earlier.isUnclear && !isRepeated) continue
    if (earlier.isUnclear && !(await unlessAccountChanged(uId, askToContinue(earlier))))
      return false
    recordOutcome(key, earlier, outcome === 'paid')
    if (!earlier.isPaid) continue
    if (isRepeated) return 'paid'
    earlier.onLateSuccess()
  }
  // While this tap waited, another tap or `checkUnconfirmed` may have found the purchase paid.
  return !repeated?.isPaid
}

/** Settles when the last purchase or check in the queue has ended. */
let lastTurn: Promise<unknown> = Promise.resolve()

/**
 * Checks the unconfirmed purchases, and calls `onLateSuccess` for those that were paid. Keeps those
 * that seem unpaid: the server may still book them.
 */
const checkUnconfirmed = async () => {
  for (const [key, purchase] of unconfirmed) {
    if (purchase.uId !== storage.get('uid') || purchase.isUnclear) continue
    const outcome = await unlessAccountChanged(purchase.uId, checkPaid(purchase))
    if (!outcome) return checkLater()
    purchase.isUnclear = outcome === 'unknown'
    if (outcome !== 'paid') continue
    recordOutcome(key, purchase, true)
    purchase.onLateSuccess()
  }
}
/**
 * Checks the unconfirmed purchases as soon as no purchase is running: the check compares balances,
 * which a running purchase would change.
 */
const queueUnconfirmedCheck = () =>
  void (lastTurn = lastTurn.then(checkUnconfirmed).catch(() => {}))
watch(connections, queueUnconfirmedCheck)

/**
 * Delay before unconfirmed purchases are checked again, in ms. Normally a new connection starts the
 * check, but the WebSocket sometimes survives a short outage.
 */
const checkDelay = 5000
let nextCheckTimer: ReturnType<typeof setTimeout> | undefined
const checkLater = () => {
  clearTimeout(nextCheckTimer)
  nextCheckTimer = setTimeout(queueUnconfirmedCheck, checkDelay)
}

const carryOut = async <Reply extends ApiReply>(
  purchase: Purchase<Reply>,
  uId: unknown,
  key: string,
  repeated?: UnconfirmedPurchase,
): Promise<PaidReply<Reply> | undefined> => {
  const { means, send } = purchase
  const request = requestName(purchase)
  const refusal =
    !repeated && (await unlessAccountChanged(uId, expectedRefusal(request, means.price)))
  if (refusal) return refusal as PaidReply<Reply>
  const goesOn = await checkEarlierPurchases(uId, repeated)
  if (goesOn === 'paid' && repeated && repeated.amount !== purchase.amount)
    return reportEarlierSuccess(repeated)
  if (goesOn !== true) return goesOn ? (paidWithoutReply as PaidReply<Reply>) : undefined

  if (means.amountLeft() === undefined)
    await unlessAccountChanged(
      uId,
      means.reload().catch(() => {}),
    )
  const before = means.amountLeft()
  noteBalanceChange()
  const sent: UnconfirmedPurchase = { ...purchase, uId, before, balanceChange: lastBalanceChange() }
  const isRepeat = hasLostReply(request)
  const reply = await unlessAccountChanged(
    uId,
    sendPurchase(request, send, means.price).catch(() => undefined),
  )
  if (reply) {
    noteBalanceChange()
    const { coinNum, goldCoinNum } = reply as Partial<BalanceReply>
    // The reply to a repeated request may contain the balance at the time of the first try.
    if (isRepeat || coinNum === undefined || goldCoinNum === undefined) void inquireMoney()
    else keepBalance({ coinNum, goldCoinNum })
    // A server that carries out each `requestId` only once may have returned the success of the
    // earlier try. Other servers have made a second purchase, even if the balance doesn't show it
    // yet.
    const mayBeEarlier = isRepeat && isAccepted(reply) && recognisesRepeats('api')
    const isEarlier = mayBeEarlier && (await unlessAccountChanged(uId, hasCostNothing(sent)))
    return isEarlier ? reportEarlierSuccess(purchase) : reply
  }

  const outcome = await unlessAccountChanged(uId, checkPaid(sent))
  if (outcome === 'paid') {
    closePurchase(request)
    return paidWithoutReply as PaidReply<Reply>
  }
  sent.isUnclear = outcome === 'unknown'
  unconfirmed.set(key, sent)
  if (!outcome) checkLater()
  if (outcome === 'unpaid') toastNoReply()
  else reportLostReply(sent)
}

/**
 * Pays with diamonds or other things that the game server keeps. All such payments use this
 * function, or `sendPurchase` for speaking time, assassinations and messages in a room. Purchases
 * are sent one after the other. Resolves with the reply. If the reply to this or an earlier try is
 * lost, normally resolves with a success if the balance proves the payment; otherwise tells the
 * player what is known, and resolves with undefined. If the account changes, resolves with
 * undefined and shows nothing.
 */
export const pay = <Reply extends ApiReply>(
  purchase: Purchase<Reply>,
): Promise<PaidReply<Reply> | undefined> => {
  const uId = storage.get('uid')
  const key = `${uId} ${purchase.what}`
  const repeated = unconfirmed.get(key)
  const turn = unlessAccountChanged(uId, lastTurn)
    .then(() => carryOut(purchase, uId, key, repeated))
    .catch((failure: unknown) => {
      if (failure !== accountChanged) throw failure
      return undefined
    })
  lastTurn = turn.catch(() => {})
  return turn
}
