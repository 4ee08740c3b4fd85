/*
 * Buys lucky bags on the check-in page with a fake wallet and a fake server, and checks when their
 * prizes or refusals appear. Stored bags link the visits: a bag noted on one page is requested
 * again by the next one, until it is confirmed, finally refused or too old. Since prizes appear
 * only while the page is visible, the tests switch between background and foreground by hand. The
 * helpers build on each other: `visit` mounts, `buyBag` visits and pays, `comeBack` returns to the
 * foreground.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { $API } from '@/api'
import { storage } from '@/kit'
import { setForeground } from '@/kit/pages'
import type { SignBonusItem } from '@/records'
import { mountPage } from '../../../../tests/mountPage'
import HonorCheckIn from './honorCheckIn.vue'

const kit = vi.hoisted(() => ({
  toast: vi.fn(),
  pay: vi.fn(),
}))
vi.mock('@/kit', async (original) => ({
  ...(await original<object>()),
  toast: kit.toast,
  // Simulate that a page with the payment's result opens and covers the tested page.
  async navigateTo() {
    await setForeground(false)
    return true
  },
  markTopPage: () => () => true,
  showWaiting: () => () => {},
  // Picks the first entry at once, so no test has to operate a menu.
  actionSheet: async () => 0,
  hasApp: async () => true,
  pay: kit.pay,
}))
const createOrder = vi.hoisted(() => vi.fn())
vi.mock('@/payment/order', async (original) => ({ ...(await original<object>()), createOrder }))
// The request passes through untouched, so its reply or rejection reaches the page as the mock
// gave it.
vi.mock('@/account/inquire', () => ({
  inquireMoney: () => {},
  reloadBalanceAfter: (request: unknown) => request,
}))

const ok = { error: { errno: 200, errmsg: '', usermsg: '' } }
const unpaid = { error: { errno: 500, errmsg: '', usermsg: '订单未支付' } }
const paid = { serviceReady: true }
const prizes = { ...ok, extra: ['心愿*1'] }
const result = vi.spyOn($API.activity, 'getActivityresult')
/**
 * Order ids in the sequence in which the page requested their bags.
 */
const asked = () => result.mock.calls.map(([{ orderId }]) => orderId)

/** Ends the payment that `pendingPayment` has started. */
let endPayment: (result: object) => void = () => {}
/**
 * Each call replaces `endPayment`, so only the payment started last can be ended.
 */
const pendingPayment = () => new Promise((resolve) => (endPayment = resolve))

beforeEach(() => {
  // Bags outlive a page on purpose, so without this the bags of one test would be opened in the
  // next.
  storage.clear()
  storage.set('youngStatus', 2)
  kit.toast.mockClear()
  kit.pay.mockReset().mockResolvedValue(paid)
  createOrder.mockReset().mockResolvedValue({ ...ok, orderId: 'order' })
  result.mockReset().mockResolvedValue(prizes)
  const packs = [101, 102].map((itemId) => ({ itemId, payStatus: 0 as const }))
  vi.spyOn($API.activity, 'getSignbonuslist').mockResolvedValue(ok)
  vi.spyOn($API.activity, 'getWarorderlist').mockResolvedValue({ ...ok, itemList: { item: packs } })
})
/**
 * A timer runs after the queued promise callbacks, so replies that are already resolved have been
 * handled by then.
 */
const settled = () => new Promise((resolve) => setTimeout(resolve))
// Ends a payment that a test left pending, while that test's mocks still apply. For a payment that
// has already ended, the call has no effect.
afterEach(() => {
  endPayment({})
  return settled()
})

const visit = async () => {
  // An earlier purchase may have left the app state in the background, where prizes would wait
  // instead of appearing.
  await setForeground(true)
  const { host, close } = mountPage(HonorCheckIn)
  await settled()
  return { page: host, leave: close }
}
const comeBack = async () => {
  await setForeground(true)
  await settled()
}

const tap = async (page: HTMLElement, name: string) => {
  const buttons = [...page.querySelectorAll('button')]
  buttons.find(({ textContent }) => textContent.includes(name))!.click()
  await settled()
}
const payIn = (page: HTMLElement) => tap(page, '开超级福袋')
const buyBag = async () => {
  const { page, leave } = await visit()
  await payIn(page)
  return { page, leave }
}

it('shows the prizes of a lucky bag when the player returns from the payment', async () => {
  const { page, leave } = await buyBag()
  // The mocked `navigateTo` has covered the page, so the prizes have to wait for `comeBack`.
  expect(page.textContent).not.toContain('心愿*1')
  await comeBack()
  expect(page.textContent).toContain('心愿*1')
  expect(result).toHaveBeenCalledTimes(1)
  leave()
})

it('shows the prizes on later visits until the player confirms them', async () => {
  const { leave } = await buyBag()
  leave()
  // The first visit shows the prizes but leaves without confirming, so the second shows them
  // again. Confirming there removes the bag, and the third visit shows nothing.
  for (const [isNew, hasTime] of [
    [true, false],
    [true, true],
    [false, false],
  ]) {
    const { page, leave } = await visit()
    expect(page.textContent.includes('心愿*1')).toBe(isNew)
    if (hasTime) await tap(page, '立刻收下')
    leave()
  }
})

it.each([
  ['was rejected', () => Promise.reject(new Error())],
  ['was reported as unfinished', async () => ({ serviceReady: false })],
  ['ended the app', pendingPayment],
])('opens a paid lucky bag even if its payment %s', async (_, end) => {
  kit.pay.mockImplementation(end)
  // While the server knows of no payment, its refusal must neither remove the bag nor raise a
  // message, or the next visit would have nothing to open.
  result.mockResolvedValue(unpaid)
  const { leave } = await buyBag()
  leave()
  expect(kit.toast).not.toHaveBeenCalled()
  // Only now does the server know of the payment.
  result.mockResolvedValue(prizes)
  expect((await visit()).page.textContent).toContain('心愿*1')
})

it('opens a bag once, even if the wallet reported the payment as cancelled or very late', async () => {
  // A cancelled bag isn't marked as paid. It opens all the same, because the reply contains
  // prizes, and those prove the payment.
  kit.pay.mockRejectedValue('cancel')
  const { page, leave } = await buyBag()
  expect(page.textContent).toContain('心愿*1')
  leave()

  kit.pay.mockImplementation(pendingPayment)
  const late = await buyBag()
  await comeBack()
  expect(late.page.textContent).toContain('心愿*1')
  endPayment(paid)
  await settled()
  await comeBack()
  // Both purchases use the id "order", and nobody confirms the bag. Each of the two pages requests
  // it once; after that, the unconfirmed bag keeps `openBag` from asking again, even when the late
  // payment ends.
  expect(result).toHaveBeenCalledTimes(2)
  late.leave()
})

it('requests a bag again if the server learns of the payment later than the phone', async () => {
  // Only the first request is refused. That marks the paid bag as refused but isn't final on the
  // same visit, so returning to the page can ask again and get the prizes.
  result.mockResolvedValueOnce(unpaid)
  const { page, leave } = await buyBag()
  await comeBack()
  expect(page.textContent).toContain('心愿*1')
  expect(kit.toast).not.toHaveBeenCalled()
  leave()
})

it('shows a refusal only once, and only on a later visit', async () => {
  result.mockResolvedValue(unpaid)
  const { leave } = await buyBag()
  await comeBack()
  leave()
  expect(kit.toast).not.toHaveBeenCalled()
  // The first of these visits finds the bag already marked as refused, so the second refusal is
  // final: it is shown and the bag is forgotten. The next visit has no bag left, and the count
  // stays at 1.
  for (const times of [1, 1]) {
    const { leave } = await visit()
    expect(kit.toast).toHaveBeenCalledTimes(times)
    leave()
  }
})

it('requests a bag that may be unpaid for one day only, and shows no message', async () => {
  // Only the date is faked. Timers stay real, because `settled` waits for one.
  vi.useFakeTimers({ toFake: ['Date'] })
  kit.pay.mockRejectedValue('cancel')
  result.mockResolvedValue(unpaid)
  const { leave } = await buyBag()
  leave()
  // The purchase makes request 1 and the first two visits make 2 and 3. Then the clock jumps 25
  // hours, past the limit of 24. The third visit still asks, as request 4, and forgets the bag
  // after the refusal; the fourth visit has nothing to ask for.
  for (const times of [2, 3, 4, 4]) {
    const { leave } = await visit()
    expect(result).toHaveBeenCalledTimes(times)
    leave()
    if (times === 3) vi.setSystemTime(Date.now() + 25 * 3600_000)
  }
  expect(kit.toast).not.toHaveBeenCalled()
  vi.useRealTimers()
})

it('requests the newest bag first, and then the one whose payment was cancelled', async () => {
  // Some servers send order ids as numbers.
  for (const orderId of [7, 31]) createOrder.mockResolvedValueOnce({ ...ok, orderId })
  // Ids are compared as text because the stored bags are keyed by order id, and object keys come
  // back as strings. That is also why the expected ids below are strings.
  result.mockImplementation(async ({ orderId }) => (`${orderId}` === '31' ? prizes : unpaid))
  kit.pay.mockRejectedValueOnce('cancel')
  const { page, leave } = await buyBag()
  // Bags are sorted by the millisecond in which they were noted. The pause gives the second a
  // later time; with equal times, 7 would stay ahead of 31.
  await new Promise((resolve) => setTimeout(resolve, 5))
  await payIn(page)
  await comeBack()
  expect(page.textContent).toContain('心愿*1')
  await tap(page, '立刻收下')
  leave()
  // Bag 7 is requested after its cancelled payment and refused. Bag 31 is newer, so it comes first
  // after the return and opens. Confirming it requests 7 again.
  expect(asked()).toEqual(['7', '31', '7'])
})

it('shows the prizes of two bags one after the other', async () => {
  for (const orderId of ['first', 'second']) createOrder.mockResolvedValueOnce({ ...ok, orderId })
  // The first bag is refused once and stays stored, so two bags are waiting when the second
  // payment ends.
  result.mockResolvedValueOnce(unpaid)
  result.mockImplementation(async ({ orderId }) => ({ ...ok, extra: [`${orderId}*1`] }))
  // The wallet reports a successful payment as cancelled, so the player pays again.
  kit.pay.mockRejectedValueOnce('cancel')
  const { page, leave } = await buyBag()
  await new Promise((resolve) => setTimeout(resolve, 5))
  await payIn(page)
  await comeBack()
  expect(page.textContent).toContain('second*1')
  // Confirming removes the second bag and at once requests the next stored one, which is now
  // accepted.
  await tap(page, '立刻收下')
  expect(page.textContent).toContain('first*1')
  leave()
})

it('shows a claimed reward and the prizes of a bag one after the other, in any order', async () => {
  const bonus = { bonus_id: 1, relation_name: '玫瑰', nums: 3 } as SignBonusItem
  vi.spyOn($API.activity, 'getSignbonuslist').mockResolvedValue({ ...ok, freeBonusList: [bonus] })
  const claim = vi.spyOn($API.activity, 'getSignwarorder')
  for (const isBagFirst of [true, false]) {
    // Holds a function for each pending reply, so the test can choose which of the two arrives
    // first.
    const answers: Record<string, () => void> = {}
    const later = (name: string, reply: object) => () =>
      new Promise<never>((resolve) => (answers[name] = () => resolve(reply as never)))
    result.mockImplementation(later('bag', prizes))
    claim.mockImplementation(later('claim', ok))
    const { page, leave } = await buyBag()
    await comeBack()
    await tap(page, '玫瑰X3')
    for (const name of isBagFirst ? ['bag', 'claim'] : ['claim', 'bag']) {
      answers[name]()
      await settled()
    }
    const texts = ['心愿*1', '玫瑰3']
    // The reply that arrived first is shown first. The other one has to wait for the confirmation
    // rather than replace it or get lost.
    for (const text of isBagFirst ? texts : texts.reverse()) {
      expect(page.textContent).toContain(text)
      await tap(page, '立刻收下')
    }
    expect(page.textContent).not.toContain('立刻收下')
    leave()
  }
})

it('shows nothing after a cancelled payment if an accepted reply contains no prizes', async () => {
  kit.pay.mockRejectedValue('cancel')
  // Accepted, but without `extra`. Since the bag isn't marked as paid either, nothing proves a
  // payment, and it doesn't count as opened.
  result.mockResolvedValue(ok)
  const { page, leave } = await buyBag()
  expect(page.textContent).not.toContain('恭喜你成功开启')
  leave()
})
