/*
 * Checks that following a player in the list of spectators survives a list that was requested
 * earlier but arrives later. The first list fills the panel, the second is held back until the
 * player has been followed.
 */
import { createPinia, setActivePinia } from 'pinia'
import { expect, it, vi } from 'vitest'
import { nextTick } from 'vue'
import { $API } from '@/api'
import type { TakenSeat } from '@/records'
import { mountPanel } from '@/room/testPanel'
import SpectateList from './spectateList.vue'

it('shows a player as followed even if an outdated list arrives afterwards', async () => {
  vi.useFakeTimers()
  setActivePinia(createPinia())
  const ok = { error: { errno: 200, errmsg: '', usermsg: '' } }
  const userBase = { tolvaneId: 7, nickName: '甲' }
  const user = [{ isEmpty: 0, userBase, userFollow: { hasFollow: 0 } } as TakenSeat]
  const list = { ...ok, userList: { userNum: 1, user } }
  let sendReply = () => {}
  // Both replies contain the same list, in which `hasFollow` is 0. The second waits for
  // `sendReply`.
  vi.spyOn($API.game, 'getSpectateList')
    .mockResolvedValueOnce(list)
    .mockReturnValueOnce(new Promise((resolve) => (sendReply = () => resolve(list))))
  vi.spyOn($API.game, 'interest').mockResolvedValue(ok)

  const { page, panel, unmount } = mountPanel(SpectateList)
  const { changeAllShow } = panel as { changeAllShow(): void }
  changeAllShow()
  await vi.advanceTimersByTimeAsync(0)
  // Opening the panel again sends the second request, before the tap on 关注.
  changeAllShow()
  await vi.advanceTimersByTimeAsync(600)
  // The last element of a row shows whether the player is followed.
  const names = () => [...page.querySelectorAll('li > :last-child')].map((e) => e.textContent)
  expect(names()).toEqual(['关注'])
  page.querySelector<HTMLElement>('li > button:last-child')!.click()
  await vi.advanceTimersByTimeAsync(600)
  // From here on, the store of replies is outdated: taking this list over unchanged would bring
  // back 关注.
  sendReply()
  await vi.advanceTimersByTimeAsync(0)
  await nextTick()
  expect(names()).toEqual(['已关注'])
  unmount()
  vi.useRealTimers()
})
