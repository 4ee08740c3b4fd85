import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import type { PaymentResult } from '@/kit'
import type { RechargeItem } from '@/records'
import { buyByWallet } from './channel'

const phone = vi.hoisted(() => ({
  hide: () => {},
  show: () => {},
  pay: vi.fn(),
  navigateTo: vi.fn(),
}))
vi.mock('@/kit', async (original) => ({
  ...(await original<object>()),
  onAppHide: (step: () => void) => (phone.hide = step),
  onAppShow: (step: () => void) => (phone.show = step),
  isInstalled: async () => true,
  showWaiting: () => () => {},
  pay: phone.pay,
  navigateTo: phone.navigateTo,
}))
vi.mock('./order', async (original) => ({
  ...(await original<object>()),
  createOrder: async () => ({ error: { errno: 200 }, orderId: 'order', weixin: {} }),
}))

/** Ends the payment as its app does. */
let answer: (result: PaymentResult) => void
const paid = { serviceReady: true } as PaymentResult
const failed = { serviceReady: false } as PaymentResult
const seconds = (count: number) => vi.advanceTimersByTimeAsync(count * 1000)

beforeEach(() => {
  vi.useFakeTimers()
  phone.navigateTo.mockClear()
  phone.pay.mockReturnValue(new Promise((resolve) => (answer = resolve)))
})
afterEach(() => void vi.useRealTimers())

it.each<[string, () => Promise<unknown>, string | undefined]>([
  ['paid while he was away', async () => (phone.hide(), await seconds(60), answer(paid)), 'order'],
  ['refused', async () => answer(failed), undefined],
  [
    'paid shortly after he came back',
    async () => (phone.hide(), phone.show(), await seconds(9), answer(paid)),
    'order',
  ],
  [
    'paid at his second visit to the other app',
    async () => {
      phone.hide()
      phone.show()
      await seconds(9)
      phone.hide()
      await seconds(30)
      answer(paid)
    },
    'order',
  ],
  ['never told', async () => (phone.hide(), phone.show(), await seconds(11)), undefined],
])('a payment that is %s', async (_, happen, order) => {
  const purchase = buyByWallet({ itemId: 1 } as RechargeItem, 3)
  await seconds(0)
  await happen()
  expect(await purchase).toBe(order)
})
