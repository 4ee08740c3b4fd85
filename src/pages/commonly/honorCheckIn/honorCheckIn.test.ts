import { createPinia } from 'pinia'
import { beforeEach, expect, it, vi } from 'vitest'
import { createApp } from 'vue'
import { $API } from '@/api'
import { storage } from '@/kit'
import HonorCheckIn from './honorCheckIn.vue'

const kit = vi.hoisted(() => ({
  isOnTop: true,
  shows: [] as (() => void)[],
  toast: vi.fn(),
}))
vi.mock('@/kit', async (original) => ({
  ...(await original<object>()),
  toast: kit.toast,
  onUnload: () => {},
  onShow(hook: () => void) {
    kit.shows.push(hook)
    hook()
  },
  useNextShow: () => (step: () => void) => (kit.isOnTop ? step() : kit.shows.push(step)),
}))
type Hearers = Record<'ordered' | 'unpaid' | 'bought', (order: string) => unknown>
const payment = vi.hoisted(() => ({ end: {} as (hearers: Hearers) => Promise<unknown> }))
vi.mock('@/payment/buyWithMoney', () => ({
  async buyWithMoney(_: unknown, hearers: Hearers) {
    await Promise.resolve()
    hearers.ordered('order')
    await payment.end(hearers)
  },
}))

const ok = { error: { errno: 200, errmsg: '', usermsg: '' } }
const result = vi.spyOn($API.activity, 'getActivityresult')

beforeEach(() => {
  storage.clear()
  kit.toast.mockClear()
  payment.end = async ({ bought }) => {
    kit.isOnTop = false
    await bought('order')
  }
  result.mockReset().mockResolvedValue({ ...ok, extra: ['心愿*1'] })
  const packs = [101, 102].map((itemId) => ({ itemId, payStatus: 0 as const }))
  vi.spyOn($API.activity, 'getSignbonuslist').mockResolvedValue(ok)
  vi.spyOn($API.activity, 'getWarorderlist').mockResolvedValue({ ...ok, itemList: { item: packs } })
})

const visit = () => {
  kit.isOnTop = true
  kit.shows = []
  const page = document.createElement('div')
  const app = createApp(HonorCheckIn).use(createPinia())
  app.mount(page)
  return { page, leave: () => app.unmount() }
}
const settled = () => new Promise((resolve) => setTimeout(resolve))

const payForBag = async () => {
  const { page, leave } = visit()
  await settled()
  const buttons = [...page.querySelectorAll('button')]
  buttons.find(({ textContent }) => /开超级福袋/.test(textContent))!.click()
  return { page, leave }
}

/** The result of the payment opens over the page. */
const buyBag = async () => {
  const { page, leave } = await payForBag()
  await vi.waitFor(() => expect(result).toHaveBeenCalledTimes(1))
  await settled()
  expect(page.textContent).not.toContain('心愿*1')
  return { page, leave }
}

it('shows what was in a lucky bag when its buyer comes back from paying', async () => {
  const { page, leave } = await buyBag()
  kit.isOnTop = true
  kit.shows.forEach((step) => step())
  await settled()
  expect(page.textContent).toContain('心愿*1')
  expect(result).toHaveBeenCalledTimes(1)
  leave()
})

it('shows it on the next visit to who went elsewhere', async () => {
  const { leave } = await buyBag()
  leave()
  for (const isNew of [true, false]) {
    const { page, leave } = visit()
    await settled()
    expect(page.textContent.includes('心愿*1')).toBe(isNew)
    leave()
  }
  expect(result).toHaveBeenCalledTimes(2)
})

const unpaid = { error: { errno: 500, errmsg: '', usermsg: '订单未支付' } }

it('asks again for a bag that the server books after the phone has heard of it', async () => {
  result.mockResolvedValueOnce(unpaid)
  const { page, leave } = await buyBag()
  kit.isOnTop = true
  kit.shows.forEach((step) => step())
  await vi.waitFor(() => expect(page.textContent).toContain('心愿*1'))
  expect(kit.toast).not.toHaveBeenCalled()
  leave()
})

it('tells once, and on a later visit, that there is nothing to show', async () => {
  storage.set('unopenedBag', 'order')
  result.mockResolvedValue(unpaid)
  for (const told of [0, 1, 1]) {
    const { leave } = visit()
    await settled()
    expect(kit.toast).toHaveBeenCalledTimes(told)
    leave()
  }
})

it('opens a bag whose payment ended the app', async () => {
  payment.end = () => new Promise(() => {})
  const { leave } = await payForBag()
  await settled()
  leave()
  const { page } = visit()
  await vi.waitFor(() => expect(page.textContent).toContain('心愿*1'))
})

it('asks for a bag that may never have been paid for a day, and says nothing of it', async () => {
  vi.useFakeTimers({ toFake: ['Date'] })
  payment.end = () => new Promise(() => {})
  result.mockResolvedValue(unpaid)
  const { leave } = await payForBag()
  await settled()
  leave()
  for (const asked of [1, 2, 3, 3]) {
    const { leave } = visit()
    await settled()
    expect(result).toHaveBeenCalledTimes(asked)
    leave()
    if (asked === 2) vi.setSystemTime(Date.now() + 25 * 3600_000)
  }
  expect(kit.toast).not.toHaveBeenCalled()
  vi.useRealTimers()
})

it('keeps only the earlier bag of who cancels his payment', async () => {
  // As an earlier version kept it; some servers number their orders.
  storage.set('unopenedBag', 7 as never)
  result.mockRejectedValue('lost')
  payment.end = async ({ unpaid }) => unpaid('order')
  const { leave } = await payForBag()
  await settled()
  leave()
  result.mockReset().mockResolvedValue({ ...ok, extra: ['心愿*1'] })
  const { page } = visit()
  await vi.waitFor(() => expect(page.textContent).toContain('心愿*1'))
  expect(result.mock.calls).toEqual([[{ orderId: '7' }]])
})
