import { createPinia } from 'pinia'
import { expect, test, vi } from 'vitest'
import { createApp } from 'vue'
import { storage } from '@/kit'
import type { Family } from '@/records'
import RefuelSheet from './detail/components/RefuelSheet.vue'
import FamilyList from './index/index.vue'

const error = { errno: 200, errmsg: '', usermsg: '' }
vi.mock('@/account/paying', async (original) => ({
  ...(await original<object>()),
  pay: async () => ({ error }),
}))
vi.mock('@/kit', async (original) => ({
  ...(await original<object>()),
  onLoad: () => {},
  toast: () => {},
}))

test('who has founded a family finds it above the others', async () => {
  storage.set('userInfo', { userBase: { family_id: 0 } })
  const host = document.createElement('div')
  createApp(FamilyList).use(createPinia()).mount(host)
  expect(host.textContent).toContain('成为族长')
  storage.set('userInfo', { userBase: { family_id: 7 } })
  await vi.waitFor(() => expect(host.textContent).toContain('我的家族'))
})

test('bought activity shows at once', async () => {
  const onBought = vi.fn()
  const host = document.createElement('div')
  createApp(RefuelSheet, { show: true, info: {} as Family, onBought }).mount(host)
  host.querySelector<HTMLElement>('.primary')!.click()
  await vi.waitFor(() => expect(onBought).toHaveBeenCalledOnce())
})
