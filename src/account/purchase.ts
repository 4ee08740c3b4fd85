import { report } from '@/api'
import { createApp } from 'vue'
import InsufficientMoney from '@/components/money/InsufficientMoney.vue'
import { navigateTo, toast } from '@/kit'
import { ApiErrno, type ApiReply } from '@/records'

export interface Purchase {
  /** Repeats the purchase once the player agreed to pay the rest with gold diamonds. */
  readonly retry?: () => unknown
  /** Usage event of a balance that is too low. */
  readonly event?: string
  readonly details?: Record<string, unknown>
  /** What the player reads when a refusal has no text, or what happens in its place. */
  readonly fallback: string | (() => void)
}

let popup: InstanceType<typeof InsufficientMoney> | undefined

/** One pop-up serves all purchases; it lies above the pages. */
const mixedPayment = () =>
  (popup ??= createApp(InsufficientMoney, {
    onInsufficientMoneyOk: (retry?: () => unknown) => retry?.(),
  }).mount(document.createElement('div')) as InstanceType<typeof InsufficientMoney>)

/** Leads the player on when the server refused a purchase; true when it went through. */
export const handlePurchase = (
  { error }: ApiReply,
  { retry, event, details, fallback }: Purchase,
): boolean => {
  switch (error.errno) {
    case ApiErrno.ok:
      return true
    case ApiErrno.balanceTooLow:
      if (event) report(event, { ...details })
      void navigateTo('/pages/affair/recharge/recharge?needToast=1')
      break
    case ApiErrno.mixedPayment:
      mixedPayment().showPopup(error.data, retry)
      break
    default:
      if (typeof fallback === 'string') toast(error.errmsg || fallback)
      else fallback()
  }
  return false
}
