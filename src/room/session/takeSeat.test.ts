/*
 * Checks which seat requests `takeSeat` sends, and in which order. A mock logs each request as
 * text and refuses the seat in `taken`. The room's `refreshStatus` changes nothing, so the
 * player's seat in the store changes only when a test sets it.
 */
import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, expect, test, vi } from 'vitest'
import { $API } from '@/api'
import type { SeatUser } from '@/records'
import { useGame } from '@/store'
import { takeSeat } from './takeSeat'

const requests: string[] = []
let taken: number | undefined
const room = { refreshStatus: async () => {} }

beforeEach(() => {
  setActivePinia(createPinia())
  requests.length = 0
  taken = undefined
  // Without this, `replyOrStatus` would drop every reply, as if the player had left.
  useGame().setInGame(true)
  vi.spyOn($API.game, 'submitAction').mockImplementation(async ({ actionType, seqId }) => {
    requests.push([actionType, seqId].join(' ').trim())
    const errno = seqId !== undefined && seqId === taken ? 500 : 200
    return { error: { errno, errmsg: '', usermsg: '' } }
  })
})

const sitOn = (seqId: number) => useGame().setGameSelf({ userGame: { seqId } } as SeatUser)

test('a spectator takes a seat with one request', async () => {
  useGame().setBolSpectator(true)
  sitOn(-1)
  await takeSeat(room, 15)
  expect(requests).toEqual(['spectatesit 15'])
})

test('a player gives up the seat for another one, and gets it back if that one is taken', async () => {
  sitOn(3)
  await Promise.all([takeSeat(room, 15), takeSeat(room, 15)])
  expect(requests.splice(0)).toEqual(['spectatetree', 'spectatesit 15'])
  // The store still has the player on seat 3, so the next call stands up again, is refused seat 15
  // and asks for 3.
  taken = 15
  await takeSeat(room, 15)
  expect(requests).toEqual(['spectatetree', 'spectatesit 15', 'spectatesit 3'])
})

test.each([
  ['a status shows the player on the first seat', () => sitOn(5)],
  ['the player is in another room', () => useGame().setGameId(8)],
  ['the player has left the room', () => useGame().setInGame(false)],
])('if a request for a seat gets no reply, another seat can be taken once %s', async (_, tell) => {
  const game = useGame()
  game.setGameId(7)
  game.setBolSpectator(true)
  // This reply never settles and bypasses the log, so only a change in the store can end the first
  // call. Until then, the request for seat 6 is dropped.
  vi.spyOn($API.game, 'submitAction').mockReturnValueOnce(new Promise(() => {}))
  const first = takeSeat(room, 5)
  await takeSeat(room, 6)
  expect(requests).toEqual([])
  game.setBolSpectator(false)
  tell()
  await first
  game.setInGame(true)
  // As a spectator, the player has no seat to give up first, so one request is expected in all
  // three cases.
  game.setBolSpectator(true)
  await takeSeat(room, 6)
  expect(requests).toEqual(['spectatesit 6'])
})
