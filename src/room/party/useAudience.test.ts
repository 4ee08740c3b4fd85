/*
 * Counts how often `useAudience` requests the list while statuses arrive every two seconds of a
 * fake clock.
 */
import { createPinia, setActivePinia } from 'pinia'
import { expect, it, vi } from 'vitest'
import { effectScope, nextTick } from 'vue'
import { $API } from '@/api'
import { setForeground } from '@/kit/pages'
import type { SeatUser } from '@/records'
import { useGame } from '@/store'
import { useAudience } from './useAudience'

it('reloads a long list of listeners less often, and not at all while the page is hidden', async () => {
  vi.useFakeTimers()
  setActivePinia(createPinia())
  const game = useGame()
  game.setGameId(7)
  const user = Array.from({ length: 300 }, () => ({ userBase: {} }) as SeatUser)
  const list = vi.spyOn($API.game, 'getSpectateList')
  list.mockResolvedValue({
    error: { errno: 200, errmsg: '', usermsg: '' },
    userList: { userNum: 300, user },
  })
  const scope = effectScope()
  const faces = scope.run(useAudience)!
  const askedIn = async (statuses: number) => {
    for (let left = statuses; left; left--) {
      game.setNewestStatus({ gId: 7, serverTime: Date.now() })
      await vi.advanceTimersByTimeAsync(2000)
    }
    // Emptying the recorded calls makes the next count start at zero.
    return list.mock.calls.splice(0).length
  }
  // 300 listeners * 20 ms make a pause of 6 s, so every third status sends a request: 10 in 60 s.
  // The first of them is the one that `useAudience` sends as soon as it runs. Of the 300 players,
  // 20 are kept.
  expect([await askedIn(30), faces.value.length]).toEqual([10, 20])
  void setForeground(false)
  await nextTick()
  expect(await askedIn(30)).toBe(0)
  void setForeground(true)
  await nextTick()
  // Becoming visible doesn't reload the list by itself; the next status does.
  expect(await askedIn(1)).toBe(1)
  scope.stop()
  vi.useRealTimers()
})
