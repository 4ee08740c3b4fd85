import { report } from '@/api'
import { createApp } from 'vue'
import { acceptGoldOffer } from '@/account/consent'
import InsufficientMoney from './InsufficientMoney.vue'
import { modal, navigateTo, toast } from '@/kit'
import { ApiErrno, type ApiReply } from '@/records'

export interface Sale {
  /**
   * Whether the player is still on the page of the purchase. If not, a lack of diamonds only shows
   * a message. Reactive: the offer of gold diamonds closes when the player leaves the page.
   */
  readonly isHere: () => boolean
  /** Repeats the purchase after the player has agreed to pay the rest with gold diamonds. */
  readonly retry?: () => unknown
  /** Whether the item can still be bought. If not, the offer of gold diamonds closes. Reactive. */
  readonly isOnSale?: () => boolean
  /** Usage event that is reported when the recharge page opens because the balance is too low. */
  readonly event?: string
  readonly details?: Record<string, unknown>
  /**
   * If set, a dialog asks the player before the recharge page opens. If `asksFirst` is a function,
   * it is called when the dialog closes.
   */
  readonly asksFirst?: true | (() => void)
  /**
   * For refusals with another reason than a lack of diamonds: the message if the reply contains
   * none, or a function that is called instead of showing a message.
   */
  readonly fallback: string | (() => void)
}

let popup: InstanceType<typeof InsufficientMoney> | undefined

/** All purchases use the same pop-up, which is above the pages. */
const mixedPayment = () =>
  (popup ??= createApp(InsufficientMoney, {
    onInsufficientMoneyOk: (retry?: () => unknown) => retry?.(),
  }).mount(document.createElement('div')) as InstanceType<typeof InsufficientMoney>)

/** Whether the player is being asked to pay with gold diamonds. */
export const isGoldOffered = () => !!popup?.isOpen

const offerRecharge = async ({ asksFirst, event }: Sale) => {
  const question = { title: '提示', content: '余额不足，请前往充值', confirmText: '去充值' }
  const goes = await modal(question)
  if (typeof asksFirst === 'function') asksFirst()
  if (!goes) return
  if (event) report(event, {})
  await navigateTo('/pages/affair/recharge/recharge')
}

/** Returns whether the purchase was accepted. If not, shows the reason or another way to pay. */
export const handlePurchase = (reply: ApiReply, sale: Sale): boolean => {
  const { error } = reply
  const { isHere, retry, isOnSale = () => true, event, details, fallback, asksFirst } = sale
  const agree = () => {
    acceptGoldOffer(reply)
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
