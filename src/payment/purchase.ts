import { report } from '@/api'
import { createApp } from 'vue'
import { acceptOffer } from '@/account/consent'
import InsufficientMoney from './InsufficientMoney.vue'
import { modal, navigateTo, toast } from '@/kit'
import { ApiErrno, type ApiReply } from '@/records'

export interface Sale {
  /**
   * Whether the player is still on the page on which he bought: otherwise he is told, but led nowhere.
   * Reactive: the offer of gold diamonds goes with the page.
   */
  readonly isHere: () => boolean
  /** Repeats the purchase once the player agreed to pay the rest with gold diamonds. */
  readonly retry?: () => unknown
  /** While it holds there is something to buy: the offer of gold diamonds goes with it. Reactive. */
  readonly isOnSale?: () => boolean
  /** Usage event of a balance that is too low. */
  readonly event?: string
  readonly details?: Record<string, unknown>
  /** Asks first whether to go to the recharge page; a function runs whatever the answer. */
  readonly asksFirst?: true | (() => void)
  /** What the player reads when a refusal has no text, or what happens in its place. */
  readonly fallback: string | (() => void)
}

let popup: InstanceType<typeof InsufficientMoney> | undefined

/** One pop-up serves all purchases; it lies above the pages. */
const mixedPayment = () =>
  (popup ??= createApp(InsufficientMoney, {
    onInsufficientMoneyOk: (retry?: () => unknown) => retry?.(),
  }).mount(document.createElement('div')) as InstanceType<typeof InsufficientMoney>)

/** The player is being asked whether to pay with gold diamonds. */
export const isGoldOffered = () => !!popup?.isOpen

const offerRecharge = async ({ asksFirst, event }: Sale) => {
  const question = { title: '提示', content: '余额不足，请前往充值', confirmText: '去充值' }
  const goes = await modal(question)
  if (typeof asksFirst === 'function') asksFirst()
  if (!goes) return
  if (event) report(event, {})
  await navigateTo('/pages/affair/recharge/recharge')
}

/** Leads the player on when the server refused a purchase; true when it went through. */
export const handlePurchase = (reply: ApiReply, sale: Sale): boolean => {
  const { error } = reply
  const { isHere, retry, isOnSale = () => true, event, details, fallback, asksFirst } = sale
  const agree = () => {
    acceptOffer(reply)
    return retry?.()
  }
  switch (error.errno) {
    case ApiErrno.ok:
      return true
    case ApiErrno.balanceTooLow:
      if (!isHere()) toast(error.errmsg || '余额不足')
      else if (asksFirst) void offerRecharge(sale)
      else {
        if (event) report(event, { ...details })
        void navigateTo('/pages/affair/recharge/recharge?needToast=1')
      }
      break
    case ApiErrno.mixedPayment:
      if (isHere()) mixedPayment().showPopup(error.data, agree, () => isHere() && isOnSale())
      else toast(error.errmsg || '余额不足')
      break
    default:
      if (typeof fallback === 'string') toast(error.errmsg || fallback)
      else fallback()
  }
  return false
}
