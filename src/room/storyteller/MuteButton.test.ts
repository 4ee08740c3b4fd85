/*
 * Mounts the button for one player, then changes the seat list in the store and checks that the
 * button follows it: a click names the seat the player holds now, and the button goes once the
 * player is off the list.
 */
import { createPinia, setActivePinia } from 'pinia'
import { expect, it, vi } from 'vitest'
import { nextTick } from 'vue'
import { $API } from '@/api'
import type { SeatUser, TakenSeat } from '@/records'
import { mountPanel } from '@/room/testPanel'
import { toastNoReply } from '@/server/request'
import { useGame } from '@/store'
import MuteButton from './MuteButton.vue'

vi.mock('@/server/request', async (original) => ({
  ...(await original<object>()),
  toastNoReply: vi.fn(),
}))

const person = (tolvaneId: number, seqId: number) =>
  ({ isEmpty: 0, isHost: 0, userBase: { tolvaneId }, userGame: { seqId } }) as TakenSeat
const free = { isEmpty: 1, isHost: 0, userBase: {} } as SeatUser

it('mutes the player on the current seat, and disappears when the player has no seat', async () => {
  setActivePinia(createPinia())
  const game = useGame()
  const seat = (...user: SeatUser[]) => game.setGameUserList({ userNum: user.length, user })
  game.setGameSelf({ ...person(1, 15), isHost: 1 })
  // The rejection stands in for a request without a reply, which leads to the toast expected
  // below.
  const silence = vi.spyOn($API.game, 'ostravelSetSpeak').mockRejectedValue(undefined)
  seat(person(2, 0), free)
  const { page, unmount } = mountPanel(MuteButton, { user: person(2, 0) })
  const button = () => page.querySelector('button')

  // Player 2 moves from seqId 0 to 1 and player 3 takes 0, while the mounted prop still says 0: a
  // request built from the prop would name player 3's seat.
  seat(person(3, 0), person(2, 1))
  await nextTick()
  button()!.click()
  await vi.waitFor(() => expect(silence).toHaveBeenCalled())
  expect(silence.mock.lastCall?.[0]).toMatchObject({ ySeqId: 1 })
  await vi.waitFor(() => expect(toastNoReply).toHaveBeenCalledOnce())

  seat(person(3, 0), free)
  await nextTick()
  expect(button()).toBeNull()
  unmount()
})
