/*
 * Checks how a finished game's result and the join of the room's next game behave once the player
 * or the room has moved on. The tests set the store by hand, with 7 as the finished game and 8 as
 * the next. Fake timers replace the waits for replies and retries, so a test must advance the
 * clock before it checks the outcome.
 */
import { createPinia, setActivePinia } from 'pinia'
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { effectScope } from 'vue'
import { $API } from '@/api'
import type { GameOverRes } from '@/records'
import { useGame } from '@/store'
import { handleNextGameId, handleResultOnce, isResultOpen } from './nextGame'
import { useNextGame } from './useNextGame'

vi.mock('@/kit', async (kit) => ({ ...(await kit<object>()), toast: vi.fn() }))

const result = {
  user: { userGame: { gId: 7 } },
  medalCompleteList: [{ id: 4 }],
} as unknown as GameOverRes

beforeEach(() => {
  vi.useFakeTimers()
  setActivePinia(createPinia())
  useGame().setGameId(7)
  useGame().setNewestStatus({ gId: 7, serverTime: 1 })
})
afterEach(() => void vi.useRealTimers())

// Columns: game of the newest status, `isStart`, whether the result shows. `isStart` counts for
// the next game only if the newest status isn't from game 7, so 7 with true still shows the
// result, but 8 with true doesn't.
it.each([
  ['is shown while the next status is pending', 7, true, true],
  ['is shown before the next game begins', 8, false, true],
  ['is not shown during the next game', 8, true, false],
])('a late result %s', async (_, gId, isStart, isShown) => {
  const game = useGame()
  const take = vi.fn(handleResultOnce)
  const ask = () =>
    new Promise<never>((resolve) =>
      setTimeout(() => resolve({ code: 200, message: '', data: result } as never), 1000),
    )
  handleNextGameId(8, ask, take)
  game.setGameId(8)
  game.setNewestStatus({ gId, serverTime: 2 })
  game.setStart(isStart)
  // A result that is loading counts as open, so that a removed player sees it before leaving.
  expect(isResultOpen()).toBe(true)
  await vi.advanceTimersByTimeAsync(1000)
  expect(isResultOpen()).toBe(isShown)
  // When the result isn't due, `handleResultOnce` is called directly instead of through `take`:
  // nothing opens, but the medal is still queued.
  expect([!!game.gameOverRes, take.mock.calls.length]).toEqual([isShown, Number(isShown)])
  expect(game.waitMedalArr).toEqual([{ id: 4 }])
})

it.each([
  ['lost', () => Promise.reject(new Error())],
  ['refused', async () => ({ error: { errno: 500, errmsg: '', usermsg: '' } })],
])(
  'after a %s request, stops joining the next game when the player is in another room',
  async (_, reply) => {
    const join = vi.spyOn($API.game, 'submitAction').mockImplementation(reply)
    const onGiveUp = vi.fn()
    const scope = effectScope()
    scope.run(() =>
      useNextGame({}, { isLeaving: () => false, onBegin() {}, onJoined() {}, onGiveUp }),
    )
    useGame().setNewGameId(8)
    await vi.advanceTimersByTimeAsync(5500)
    const tries = join.mock.calls.length
    // Proves that the join was being repeated; otherwise the unchanged count below would mean
    // nothing.
    expect(tries).toBeGreaterThan(2)
    useGame().setGameId(40)
    await vi.advanceTimersByTimeAsync(20_000)
    expect([join.mock.calls.length, onGiveUp.mock.calls.length]).toEqual([tries, 0])
    scope.stop()
  },
)
