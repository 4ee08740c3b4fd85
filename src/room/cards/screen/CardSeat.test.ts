/*
 * Mounts a free seat as a spectator sees it, taps it, and checks that an accepted request for the
 * seat is followed by one reload of the status. The store holds a single free seat, so a random
 * choice among the free seats has only one outcome.
 */
import { createPinia, setActivePinia } from 'pinia'
import { afterEach, expect, it, vi } from 'vitest'
import { $API } from '@/api'
import type { SeatUser } from '@/records'
import { useGame } from '@/store'
import { mountPanel } from '@/room/testPanel'
import CardSeat from './CardSeat.vue'

afterEach(() => vi.restoreAllMocks())

it('reloads the status when a spectator has taken a seat', async () => {
  setActivePinia(createPinia())
  const free = { isEmpty: 1, userBase: {} } as SeatUser
  useGame().setBolSpectator(true)
  useGame().setGameUserSList({ userNum: 0, user: [free] })
  const sit = vi.spyOn($API.game, 'submitAction')
  sit.mockResolvedValue({ error: { errno: 200, errmsg: '', usermsg: '' } })
  const refreshStatus = vi.fn(async () => {})
  const { page, unmount } = mountPanel(CardSeat, { user: free, seat: 0 }, { refreshStatus })
  page.querySelector('button')!.click()
  // The reload comes after an awaited reply, so it can't be expected right after the tap.
  await vi.waitFor(() => expect(refreshStatus).toHaveBeenCalledOnce())
  expect(sit.mock.calls.map(([{ actionType }]) => actionType)).toEqual(['spectatesit'])
  unmount()
})
