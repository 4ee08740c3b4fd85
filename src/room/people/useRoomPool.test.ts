/*
 * Checks how a spectator gets from the watched room into an offered one: `usePoolJoin` looks the
 * room up, asks for a seat, and gives up the old room only after that. Spies replace the server,
 * and `join` starts one attempt whose scope can be stopped like a closing page. The tests of the
 * composable mainly compare `moves()`, the requests to `submitAction` in their order. The last two
 * tests press the buttons of `PoolOffer`, where `mayPlay` decides whether an attempt starts.
 */
import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, expect, it, vi } from 'vitest'
import { effectScope, nextTick } from 'vue'
import { $API } from '@/api'
import type { ApiReply, RoomReply, Zroom } from '@/records'
import { mountPanel } from '@/room/testPanel'
import { requestRoomAction } from '@/server/roomActions'
import { useGame } from '@/store'
import PoolOffer from './PoolOffer.vue'
import { usePoolJoin } from './useRoomPool'

/**
 * The factories of `vi.mock` run before this module's own constants exist, so what they use must
 * come from `vi.hoisted`.
 */
const kit = vi.hoisted(() => ({
  toast: vi.fn(),
  redirectTo: vi.fn(),
  switchTab: vi.fn(),
  // The last entry is the open page, without a leading slash. `usePoolJoin` compares it with the
  // room's page to choose between `moveTo` and `redirectTo`.
  pageStack: () => ['pages/tabbar/index/index', 'pages/affair/game/game'],
}))
const mayPlay = vi.hoisted(() => vi.fn())
vi.mock('@/room/entry/entryGate', () => ({ mayPlay }))
vi.mock('@/kit', async (original) => ({ ...(await original<object>()), ...kit }))

const outcome = (errno: number, usermsg = '') => ({ error: { errno, errmsg: '', usermsg } })
const offer = { parcelStatus: 1, haveMatchRoom: 1, zRoomId: 1004, gameId: 40 } as const
const search = vi.spyOn($API.game, 'roomAction')
const submit = vi.spyOn($API.game, 'submitAction')
const pool = vi.spyOn($API.game, 'gameBSpell')
const moveTo = vi.fn()

/**
 * Makes the search answer with this room, or with none for null, and starts an attempt without
 * waiting for it, so that a test can act while a request is pending.
 */
const join = (room: Partial<Zroom> | null = {}) => {
  const zroom = room && { gId: 40, zId: 1004, zType: 0, gameType: 1, ...room }
  search.mockResolvedValue({ ...outcome(200), ...(zroom && { zroom }) } as ApiReply<RoomReply>)
  const scope = effectScope()
  const accept = scope.run(() => usePoolJoin(moveTo))!
  const done = accept(offer)
  return { done, leavePage: () => scope.stop() }
}
const moves = () => submit.mock.calls.map(([{ actionType, gId, zId }]) => [actionType, gId ?? zId])

beforeEach(() => {
  vi.clearAllMocks()
  setActivePinia(createPinia())
  const game = useGame()
  game.setGameId(7)
  game.setRoomId(1002)
  game.setBolSpectator(true)
  submit.mockResolvedValue(outcome(200))
  pool.mockResolvedValue(outcome(200))
})

// `entryInto` prefers the game, but a `gId` of 0 counts as missing, so `zId` 1004 is sent instead.
// `zType` 2 changes the action, not this choice.
it.each([
  ['by its game', {}, ['join', 40]],
  ['by its number without a game', { gId: 0 }, ['joinroom', 1004]],
  ['of a storyteller by game', { zType: 2 }, ['ostraveljoin', 40]],
  ['of a storyteller by number', { zType: 2, gId: 0 }, ['ostraveljoin', 1004]],
])('joins a room %s', async (_, room, move) => {
  await join(room).done
  expect(moves()[0]).toEqual(move)
})

it('leaves the watched room once the other has let him in, on its own page if need be', async () => {
  await join().done
  expect(moves()).toEqual([
    ['join', 40],
    ['spectateout', 7],
  ])
  expect(moveTo).toHaveBeenCalledWith({ gId: 40, zId: 1004 })

  // With `zType` 1 the room's page differs from the open one, so the page is replaced and `moveTo`
  // keeps its single call from before.
  await join({ zType: 1 }).done
  expect(kit.redirectTo).toHaveBeenCalledWith('/pages/affair/gameG/gameG?gId=40&zId=1004')
  expect(moveTo).toHaveBeenCalledOnce()
})

it('keeps watching when the room is gone or refuses him', async () => {
  await join(null).done
  submit.mockResolvedValueOnce(outcome(500, '房间已满'))
  await join().done
  expect(kit.toast.mock.calls).toEqual([['加入房间失败'], ['房间已满']])
  // Each of the two failures stops the pool once.
  expect(pool).toHaveBeenCalledTimes(2)
  expect(moves().at(-1)).toEqual(['spectate', 7])
  expect(moveTo).not.toHaveBeenCalled()
})

it('asks again after a lost answer, which may have moved him', async () => {
  vi.useFakeTimers()
  submit.mockRejectedValueOnce({}).mockRejectedValueOnce({})
  const { done } = join()
  await vi.advanceTimersByTimeAsync(4000)
  await done
  // Two losses and then the default reply give three equal requests. `slice` cuts off the fourth,
  // which is `spectateout`.
  expect(moves().slice(0, 3)).toEqual(Array(3).fill(['join', 40]))
  expect(moveTo).toHaveBeenCalledOnce()
  vi.useRealTimers()
})

it('asks no more for a seat elsewhere once he has found one here', async () => {
  submit.mockImplementationOnce(async () => {
    // `settle` calls `markRoomAction` after `submitAction` has returned. This pause lets that
    // happen first, so that `spectatesit` counts as the later action and ends the retries.
    await nextTick()
    requestRoomAction({ actionType: 'spectatesit' }).catch(() => {})
    throw new Error('lost')
  })
  await join().done
  expect(moves()).toEqual([
    ['join', 40],
    ['leave', 40],
  ])
  expect(moveTo).not.toHaveBeenCalled()
})

it('asks for no seat once he has left the page, and gives back the one that he got', async () => {
  const early = join()
  early.leavePage()
  await early.done
  expect(moves()).toEqual([])

  const late = join()
  // With the answer lost he may hold a seat in game 40 unseen. The store still says game 7, so
  // `leave` is sent for 40.
  submit.mockImplementationOnce(async () => {
    late.leavePage()
    throw new Error('lost')
  })
  await late.done
  expect(moves()).toEqual([
    ['join', 40],
    ['leave', 40],
  ])
  expect(moveTo).not.toHaveBeenCalled()
})

it('takes no seat from who has gone there by himself while the answer was lost', async () => {
  const late = join()
  submit.mockImplementationOnce(async () => {
    late.leavePage()
    // As it stands in the address of a room page.
    useGame().setGameId('40')
    throw new Error('lost')
  })
  await late.done
  // The text '40' and the number 40 are the same game for `sameId`, so no `leave` takes him out of
  // the room that he now has open.
  expect(moves()).toEqual([['join', 40]])
})

it('leaves him where he is when he declines while the phone asks whether he may play', async () => {
  vi.useFakeTimers()
  const game = useGame()
  let sendReply = () => {}
  // Holds the answer back until `sendReply` is called, after both buttons have been pressed.
  mayPlay.mockReturnValueOnce(new Promise<boolean>((resolve) => (sendReply = () => resolve(true))))
  const { page, unmount } = mountPanel(PoolOffer, { moveTo })
  game.setShareHousePeople(true)
  game.setHaveMatchRoomData(offer)
  await nextTick()
  for (const name of ['加入', '取消']) {
    await vi.advanceTimersByTimeAsync(600)
    const buttons = [...page.querySelectorAll('button')]
    buttons.find((button) => button.textContent?.trim() === name)!.click()
  }
  expect(mayPlay).toHaveBeenCalledOnce()
  sendReply()
  await vi.advanceTimersByTimeAsync(0)
  expect([search.mock.calls, submit.mock.calls]).toEqual([[], []])
  unmount()
  vi.useRealTimers()
})

it.each([
  [undefined, 0],
  [false, 1],
] as const)(
  'sends him home only when he may not play, not without an answer: %s',
  async (answer, times) => {
    vi.useFakeTimers()
    mayPlay.mockResolvedValueOnce(answer)
    const { page, unmount } = mountPanel(PoolOffer, { moveTo })
    useGame().setShareHousePeople(true)
    useGame().setHaveMatchRoomData(offer)
    await vi.advanceTimersByTimeAsync(600)
    const buttons = [...page.querySelectorAll('button')]
    buttons.find((button) => button.textContent?.trim() === '加入')!.click()
    await vi.advanceTimersByTimeAsync(600)
    expect(kit.switchTab).toHaveBeenCalledTimes(times)
    unmount()
    vi.useRealTimers()
  },
)
