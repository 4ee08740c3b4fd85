/*
 * Loads the medal page twice, once refused and once without a reply, and expects a different
 * reason each time. The retry button leads from the first case to the second.
 */
import { expect, it, vi } from 'vitest'
import { $API } from '@/api'
import { mountPage } from '../../../../tests/mountPage'
import Medals from './medal.vue'

it('the page says why there are no medals: a refusal by the server, or no reply', async () => {
  // With an empty `usermsg`, the page has to take its reason from `errmsg`.
  const error = { errno: 500, errmsg: '该用户已注销', usermsg: '' }
  vi.spyOn($API.user, 'getMedalList')
    .mockResolvedValueOnce({ error } as never)
    .mockRejectedValueOnce(undefined)
  const { host } = mountPage(Medals)
  await vi.waitFor(() => expect(host.textContent).toContain('该用户已注销'))
  const buttons = [...host.querySelectorAll('button')]
  buttons.find(({ textContent }) => textContent.includes('重试'))!.click()
  await vi.waitFor(() => expect(host.textContent).toContain('连接不上服务器'))
})
