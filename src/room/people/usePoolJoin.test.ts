/*
 * Follows a spectator of game 7 who accepts an offer to join game 40. The first tests call the
 * function from `usePoolJoin` directly, and the last two go through the buttons of `PoolOffer`.
 * Spies on the API answer the search and the entry requests; the tests read the resulting order of
 * actions with `moves`.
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
import { usePoolJoin } from './usePoolJoin'

/**
 * `vi.mock` is moved above the imports, so the values that its factories use have to be hoisted,
 * too.
 */
const kit = vi.hoisted(() => ({
  toast: vi.fn(),
  redirectTo: vi.fn(),
  switchTab: vi.fn(),
  // The last entry is the open page. `usePoolJoin` compares it with the page of the offered room
  // to choose between `moveTo` and `redirectTo`.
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
 * Starts to accept the offer without waiting for the end, so that a test can step in between.
 * `null` gives a search reply without a room, as for a room that has closed. Stopping the scope
 * stands for leaving the page.
 */
const join = (room: Partial<Zroom> | null = {}) => {
  const zroom = room && { gId: 40, zId: 1004, zType: 0, gameType: 1, ...room }
  search.mockResolvedValue({ ...outcome(200), ...(zroom && { zroom }) } as ApiReply<RoomReply>)
  const scope = effectScope()
  const accept = scope.run(() => usePoolJoin(moveTo))!
  const done = accept(offer)
  return { done, leavePage: () => scope.stop() }
}
/**
 * Pairs an action with its game id, or with the room number if the request has no game id.
 */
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

it.each([
  ['by game id', {}, ['join', 40]],
  ['by number, if it has no game', { gId: 0 }, ['joinroom', 1004]],
  ['with a storyteller by game id', { zType: 2 }, ['ostraveljoin', 40]],
  ['with a storyteller by number', { zType: 2, gId: 0 }, ['ostraveljoin', 1004]],
])('joins a room %s', async (_, room, move) => {
  // Just the first action matters here; leaving the watched room follows it.
  await join(room).done
  expect(moves()[0]).toEqual(move)
})

it('leaves the watched room after entering the other one, and opens another page if necessary', async () => {
  await join().done
  // The order matters: the old room is left after the other one has accepted the player, so a
  // refusal doesn't leave the player without a room.
  expect(moves()).toEqual([
    ['join', 40],
    ['spectateout', 7],
  ])
  expect(moveTo).toHaveBeenCalledWith({ gId: 40, zId: 1004 })

  // A `zType` of 1 needs another page. `moveTo` keeps its one call from before, because the
  // redirect returns ahead of it.
  await join({ zType: 1 }).done
  expect(kit.redirectTo).toHaveBeenCalledWith('/pages/affair/gameG/gameG?gId=40&zId=1004')
  expect(moveTo).toHaveBeenCalledOnce()
})

it('keeps watching if the offered room has closed or refuses the player', async () => {
  await join(null).done
  // Set after the first attempt, whose request to go on watching would otherwise use up this
  // reply.
  submit.mockResolvedValueOnce(outcome(500, '房间已满'))
  await join().done
  expect(kit.toast.mock.calls).toEqual([['加入房间失败'], ['房间已满']])
  expect(pool).toHaveBeenCalledTimes(2)
  expect(moves().at(-1)).toEqual(['spectate', 7])
  expect(moveTo).not.toHaveBeenCalled()
})

it('repeats the request after a lost reply: the player may already be in the other room', async () => {
  vi.useFakeTimers()
  // Two losses, then the accepted reply from `beforeEach`: three equal requests in all.
  submit.mockRejectedValueOnce({}).mockRejectedValueOnce({})
  const { done } = join()
  await vi.advanceTimersByTimeAsync(4000)
  await done
  expect(moves().slice(0, 3)).toEqual(Array(3).fill(['join', 40]))
  expect(moveTo).toHaveBeenCalledOnce()
  vi.useRealTimers()
})

it('stops asking for a seat in the other room when the player takes one in this room', async () => {
  submit.mockImplementationOnce(async () => {
    // The mock runs inside `submitAction`, before `createLastActionCheck` is called. Without this
    // pause, the other action would come before the check and wouldn't count as a newer one.
    await nextTick()
    requestRoomAction({ actionType: 'spectatesit' }).catch(() => {})
    throw new Error('lost')
  })
  // The reply was lost, so the server may have let the player into game 40: the request isn't
  // repeated, but `leave` is sent.
  await join().done
  expect(moves()).toEqual([
    ['join', 40],
    ['leave', 40],
  ])
  expect(moveTo).not.toHaveBeenCalled()
})

it('asks for no seat after the player has left the page, and gives back a seat that it got', async () => {
  const early = join()
  // The search is still under way, so the check after it ends everything before an entry request.
  early.leavePage()
  await early.done
  expect(moves()).toEqual([])

  const late = join()
  // Can still be set after `join`, because the entry request waits for the reply to the search.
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

it('keeps the seat if the player has entered the offered room in another way', async () => {
  const late = join()
  submit.mockImplementationOnce(async () => {
    late.leavePage()
    // The id is a string here, as in the address of a room page.
    useGame().setGameId('40')
    throw new Error('lost')
  })
  await late.done
  // `sameId` has to treat '40' and 40 as the same game; otherwise `leave` would take away the seat
  // that the player is using.
  expect(moves()).toEqual([['join', 40]])
})

it("doesn't move a player who declines while the app checks whether the player may play", async () => {
  vi.useFakeTimers()
  const game = useGame()
  let sendReply = () => {}
  // Holds the answer back until the player has tapped both 加入 and 取消.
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
  // Even a positive answer must start neither the search nor an entry request after the player has
  // declined.
  expect([search.mock.calls, submit.mock.calls]).toEqual([[], []])
  unmount()
  vi.useRealTimers()
})

// `undefined` stands for a lost reply, which says nothing about the player; `false` is a real
// refusal and opens the home tab once.
it.each([
  [undefined, 0],
  [false, 1],
] as const)(
  'opens the home tab if the player may not play, but not after a lost reply: %s',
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
