/*
 * Mounts a small panel that calls `useMove` and checks when a move is sent and how long the
 * choices stay locked. The first two tests cover a lost reply and a newer move; the table covers
 * moves made after a return to the app, before a status has arrived. Panel and test share the
 * Pinia store, so a new store must be active before the panel mounts. The table uses fake timers
 * to pass the wait for a status.
 */
import { createPinia, setActivePinia } from 'pinia'
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest'
import { defineComponent, nextTick } from 'vue'
import { setForeground } from '@/kit/pages'
import type { ApiReply } from '@/records'
import { mountPanel } from '@/room/testPanel'
import { useGame } from '@/store'
import { useMove } from './useMove'

const ok = { error: { errno: 200, errmsg: '', usermsg: '' } }

it('after a lost move, the choices stay locked until a status shows whether it counts', async () => {
  setActivePinia(createPinia())
  let moves!: ReturnType<typeof useMove>
  let tell = () => {}
  const Panel = defineComponent(() => {
    moves = useMove()
    return () => null
  })
  const { unmount } = mountPanel(
    Panel,
    {},
    {
      refreshStatus: () => new Promise<void>((resolve) => (tell = resolve)),
    },
  )
  const lost = moves.move(() => Promise.reject('lost'), 'vote')
  // A macrotask runs after the pending microtasks, so by now the rejection is handled and `move`
  // is waiting for `refreshStatus`.
  await new Promise((resolve) => setTimeout(resolve))
  expect(moves.isMoving.value).toBe(true)
  tell()
  await lost
  expect(moves.isMoving.value).toBe(false)
  unmount()
})

it('the reply to the newest move unlocks the choices, even if an earlier move has no reply', async () => {
  setActivePinia(createPinia())
  useGame().setGameStatus(9000)
  let moves!: ReturnType<typeof useMove>
  const Panel = defineComponent(() => {
    moves = useMove()
    return () => null
  })
  const { unmount } = mountPanel(Panel)
  // This request never settles. The second move replaces the first one in the store, so the reply
  // to the second is enough to clear it.
  void moves.move(() => new Promise<ApiReply>(() => {}), 'team')
  const second = moves.move(async () => ok, 'vote')
  expect(moves.choice('vote')).toEqual({ disabled: true, 'aria-busy': true })
  await second
  expect(moves.isMoving.value).toBe(false)
  unmount()
})

const mountMove = () => {
  let moves!: ReturnType<typeof useMove>
  const Panel = defineComponent(() => {
    moves = useMove()
    return () => null
  })
  // The spread is evaluated first: mounting runs the setup, so `moves` is assigned by the time it
  // is read.
  return { ...mountPanel(Panel), moves }
}

describe('after a return to the app', () => {
  beforeEach(() => {
    vi.useFakeTimers()
    setActivePinia(createPinia())
  })
  afterEach(() => {
    setForeground(true)
    vi.useRealTimers()
  })

  const tell = (phase: number, captain: number) => {
    const game = useGame()
    // If phase and captain stay the same, this new object is the only sign that a status has
    // arrived.
    game.setNewestStatus({ gId: 1, serverTime: 0 })
    game.setGameStatus(phase)
    game.setCurrentCaptain(captain)
  }

  it.each<[string, () => void, number, number?]>([
    ['it is sent if the question is the same', () => tell(9000, 3), 1],
    ['it is dropped if the same phase is about another team', () => tell(9000, 4), 0],
    [
      'it is dropped if the panels are about to change',
      () => (tell(9000, 3), useGame().setIsPhasePast(true)),
      0,
    ],
    ['it is sent if no status arrives', () => {}, 1, 1000],
    ['it is dropped if the player leaves the app again', () => setForeground(false), 0],
  ])('a move waits for the first status: %s', async (_, happens, sent, delay = 100) => {
    const { moves, unmount } = mountMove()
    tell(9000, 3)
    await nextTick()
    setForeground(false)
    setForeground(true)
    const send = vi.fn(async () => ok)
    void moves.move(send, 'agree')
    // 3500 + 100 ms stays below the limit of 4000 ms, so in those rows the timeout can't end the
    // wait. The row without a status needs 3500 + 1000 ms to pass it.
    await vi.advanceTimersByTimeAsync(3500)
    expect([send.mock.calls.length, moves.isMoving.value]).toEqual([0, true])
    happens()
    await vi.advanceTimersByTimeAsync(delay)
    expect([send.mock.calls.length, moves.isMoving.value]).toEqual([sent, false])
    unmount()
  })
})
