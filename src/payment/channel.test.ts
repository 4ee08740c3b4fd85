/*
 * Checks how a wallet purchase ends when the payment app answers early, late or not at all. Fake
 * timers replace the wait, the tests play the player's moves between the apps through `hide` and
 * `show`, and `answer` delivers the result whenever a test wants it. The purchase may settle at
 * its timeout while the payment itself is still open.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import type { PaymentResult } from '@/kit'
import type { RechargeItem } from '@/records'
import { buyByWallet } from './channel'

const phone = vi.hoisted(() => ({
  // Replaced when `channel.ts` is loaded: it registers its handlers through the mocked `onAppHide`
  // and `onAppShow`, and calling these then reaches all waiting payments.
  hide: () => {},
  show: () => {},
  pay: vi.fn(),
  navigateTo: vi.fn(),
  toast: vi.fn(),
  actionSheet: vi.fn(),
  createOrder: vi.fn(),
  isHere: true,
}))
vi.mock('@/kit', async (original) => ({
  ...(await original<object>()),
  onAppHide: (step: () => void) => (phone.hide = step),
  onAppShow: (step: () => void) => (phone.show = step),
  hasApp: async () => true,
  showWaiting: () => () => {},
  pay: phone.pay,
  navigateTo: phone.navigateTo,
  toast: phone.toast,
  actionSheet: phone.actionSheet,
  // Reads `isHere` when asked, not when the purchase starts.
  markTopPage: () => () => phone.isHere,
}))
vi.mock('./order', async (original) => ({
  ...(await original<object>()),
  createOrder: phone.createOrder,
}))

/** Ends the payment with a result, as the payment app does. */
let answer: (result: PaymentResult) => void
const paid = { serviceReady: true } as PaymentResult
const failed = { serviceReady: false } as PaymentResult
/**
 * `seconds(0)` moves no time but lets settled promises continue, which brings a purchase as far as
 * its payment.
 */
const seconds = (count: number) => vi.advanceTimersByTimeAsync(count * 1000)

beforeEach(() => {
  vi.useFakeTimers()
  phone.navigateTo.mockClear()
  phone.toast.mockClear()
  phone.createOrder.mockResolvedValue({ error: { errno: 200 }, orderId: 'order', weixin: {} })
  phone.pay.mockReturnValue(new Promise((resolve) => (answer = resolve)))
})
afterEach(() => void vi.useRealTimers())

// The timeout is 10 seconds after the return: a result after 9 still counts in time, and after 11
// the purchase has settled without one.
it.each<[string, () => Promise<unknown>, string | undefined]>([
  [
    'paid while the player is in the other app',
    async () => (phone.hide(), await seconds(60), answer(paid)),
    'order',
  ],
  ['refused', async () => answer(failed), undefined],
  [
    'paid shortly after the player has returned',
    async () => (phone.hide(), phone.show(), await seconds(9), answer(paid)),
    'order',
  ],
  [
    'paid at the second visit to the other app',
    async () => {
      phone.hide()
      phone.show()
      await seconds(9)
      // Leaving again stops the timeout with one second left, so the 30 seconds that follow don't
      // end the wait.
      phone.hide()
      await seconds(30)
      answer(paid)
    },
    'order',
  ],
  ['never confirmed', async () => (phone.hide(), phone.show(), await seconds(11)), undefined],
])('a payment that is %s', async (_, happen, order) => {
  const bought = vi.fn()
  const purchase = buyByWallet({ itemId: 1 } as RechargeItem, bought, 3)
  await seconds(0)
  await happen()
  await purchase
  expect(bought.mock.calls).toEqual(order ? [[order]] : [])
})

const success = '/pages/affair/rechargeSuccess/rechargeSuccess'
it.each([
  ['the page of the purchase', true, true, [success], []],
  ['the page of the purchase without a network', true, false, [success], ['支付成功']],
  ['another page', false, true, [], ['支付成功']],
])('a payment that is confirmed after the timeout shows its result on %s', async (...row) => {
  const [, isHere, opens, pages, texts] = row
  phone.isHere = isHere
  phone.navigateTo.mockResolvedValue(opens)
  const bought = [vi.fn(), vi.fn()]
  const buy = (paid: () => void) => buyByWallet({ itemId: 1 } as RechargeItem, paid, 3)
  const first = buy(bought[0])
  await seconds(0)
  phone.hide()
  phone.show()
  // The first purchase settles here, but its payment is still open and can be confirmed later.
  await seconds(11)
  await first
  const confirm = answer

  // The second payment has its own timeout, which must not end with the first payment.
  phone.pay.mockReturnValue(new Promise(() => {}))
  const second = buy(bought[1])
  await seconds(0)
  phone.hide()
  confirm(paid)
  await seconds(0)
  expect(bought.map(({ mock }) => mock.calls.length)).toEqual([1, 0])
  expect(phone.navigateTo.mock.calls.flat()).toEqual(pages)
  expect(phone.toast.mock.calls.flat()).toEqual(texts)
  // Lets the second payment time out, so that it no longer waits when the next test starts.
  phone.show()
  await seconds(11)
  await second
})

it.each([
  ['here', true, 2],
  ['on another page', false, 1],
])(
  'if an order fails, the player can choose again only on the page of the purchase: player %s',
  async (...row) => {
    const [, isHere, offers] = row
    phone.isHere = isHere
    phone.createOrder.mockRejectedValue('lost')
    // The first answer picks a wallet, and -1 picks none, which ends the repeated question. The
    // reset also sets the count of calls back to zero for each row.
    phone.actionSheet.mockReset().mockResolvedValueOnce(0).mockResolvedValue(-1)
    await buyByWallet({ itemId: 1 } as RechargeItem, () => {})
    expect(phone.actionSheet).toHaveBeenCalledTimes(offers)
  },
)
