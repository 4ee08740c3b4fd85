import { createPinia } from 'pinia'
import { expect, it, vi } from 'vitest'
import { createApp } from 'vue'
import { $API } from '@/api'
import HonorCheckIn from './honorCheckIn.vue'

const kit = vi.hoisted(() => ({
  isOnTop: true,
  onShow: (hook: () => void) => hook(),
  onUnload: () => {},
  useIsOnTop: () => () => kit.isOnTop,
}))
vi.mock('@/kit', async (original) => ({ ...(await original<object>()), ...kit }))
vi.mock('@/payment/buyWithMoney', () => ({
  async buyWithMoney(_: unknown, { bought }: { bought: (order: string) => unknown }) {
    await Promise.resolve()
    await bought('order')
  },
}))

const ok = { error: { errno: 200, errmsg: '', usermsg: '' } }

it('shows on the next visit what was in a lucky bag whose buyer left too early', async () => {
  const packs = [101, 102].map((itemId) => ({ itemId, payStatus: 0 as const }))
  const result = vi.fn(async () => ({ ...ok, extra: ['心愿*1'] }))
  vi.spyOn($API.activity, 'getSignbonuslist').mockResolvedValue(ok)
  vi.spyOn($API.activity, 'getWarorderlist').mockResolvedValue({ ...ok, itemList: { item: packs } })
  vi.spyOn($API.activity, 'getActivityresult').mockImplementation(result)
  const visit = () => {
    const page = document.createElement('div')
    const app = createApp(HonorCheckIn).use(createPinia())
    app.mount(page)
    return { page, leave: () => app.unmount() }
  }

  const first = visit()
  await new Promise((resolve) => setTimeout(resolve))
  kit.isOnTop = false
  const button = [...first.page.querySelectorAll('button')].find(({ textContent }) =>
    /开超级福袋/.test(textContent),
  )
  button!.click()
  await vi.waitFor(() => expect(result).toHaveBeenCalledTimes(1))
  first.leave()

  kit.isOnTop = true
  for (const shown of [true, false]) {
    const { page, leave } = visit()
    if (shown) await vi.waitFor(() => expect(page.textContent).toContain('心愿*1'))
    leave()
  }
  expect(result).toHaveBeenCalledTimes(2)
})
