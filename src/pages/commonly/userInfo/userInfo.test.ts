import { expect, test, vi } from 'vitest'
import { createApp, nextTick } from 'vue'
import { $API } from '@/api'
import { storage } from '@/kit'
import type { UserRecord } from '@/records'
import UserInfo from './userInfo.vue'

const answers = vi.hoisted(() => [] as ((profile: unknown) => void)[])
vi.mock('@/account/profile', () => ({
  ownProfile: () => undefined,
  refreshProfile: () => new Promise((resolve) => answers.push(resolve)),
}))
vi.mock('@/kit', async (original) => ({
  ...(await original<object>()),
  onShow: (hook: () => void) => hook(),
  actionSheet: async () => 1,
  modal: async () => true,
  toast: () => {},
}))

test('an older answer takes back nothing that has been saved since', async () => {
  storage.set('canChangeSex', true)
  vi.spyOn($API.user, 'updateSex').mockResolvedValue({
    error: { errno: 200, errmsg: '', usermsg: '' },
  })
  const host = document.createElement('div')
  createApp(UserInfo).mount(host)
  const sex = () =>
    [...host.querySelectorAll<HTMLElement>('.van-cell')].find((cell) =>
      cell.textContent?.startsWith('性别'),
    )!
  sex().click()
  await vi.waitFor(() => expect(storage.get('canChangeSex')).toBe(false))
  answers[0]({ userBase: { sex: 1 } } as UserRecord)
  await new Promise((resolve) => setTimeout(resolve))
  await nextTick()
  expect(sex().textContent).toContain('女')
})
