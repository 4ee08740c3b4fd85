/*
 * Checks on fake time how long the ranking of a finished game stays open. A result is stored, the
 * player follows somebody in it after three seconds, and the list must still close on its original
 * schedule. The result of another game must then open it again.
 */
import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, expect, it, vi } from 'vitest'
import { nextTick } from 'vue'
import { $API } from '@/api'
import type { GameOverRes } from '@/records'
import { mountPanel } from '@/room/testPanel'
import { useGame } from '@/store'
import GameFinish from './GameFinish.vue'

vi.mock('@/kit', async (kit) => ({ ...(await kit<object>()), toast: vi.fn() }))
beforeEach(() => setActivePinia(createPinia()))

const player = { userBase: { tolvaneId: 5, nickName: '小满' }, userFollow: { hasFollow: 0 } }
const ranking = (gId: number) =>
  ({
    gameResult: 1,
    user: { userGame: { gId } },
    allUser: { userNum: 1, user: [player] },
  }) as unknown as GameOverRes

it('shows each new ranking for five seconds, even if the player follows somebody in it', async () => {
  vi.useFakeTimers()
  vi.spyOn($API.game, 'interest').mockResolvedValue({
    error: { errno: 200, errmsg: '', usermsg: '' },
  })
  const { page, unmount } = mountPanel(GameFinish)
  const isOpen = () => !!page.querySelector('li')
  const show = async (gId: number) => {
    useGame().setGameOverRes(ranking(gId))
    await nextTick()
  }
  await show(1)
  await vi.advanceTimersByTimeAsync(3000)
  const follow = page.querySelector<HTMLElement>('li button')!
  follow.click()
  // The async variant also runs promise callbacks, so the mocked reply to the tap is handled here.
  await vi.advanceTimersByTimeAsync(1000)
  expect(follow.textContent.trim()).toBe('已关注')
  // This reaches 3 + 1 + 1.5 = 5.5 seconds. If following restarted the five seconds at second 3,
  // the list would stay open until second 8.
  await vi.advanceTimersByTimeAsync(1500)
  expect(isOpen()).toBe(false)

  await show(2)
  expect(isOpen()).toBe(true)
  unmount()
  vi.useRealTimers()
})
