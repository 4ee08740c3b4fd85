/*
 * Feeds comments into the store's waiting list and watches which slot and track `useBarrage` gives
 * them. The store must be active before the composable runs, and the fake timers also drive
 * `Date.now()`, on which the release of tracks and slots depends.
 */
import { createPinia, setActivePinia } from 'pinia'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { effectScope, type EffectScope, nextTick } from 'vue'
import { useGame } from '@/store'
import { useBarrage } from './barrage'

const user = { userBase: { cdnPortraitUrl: '' } }
let mId = 0
const add = () =>
  useGame().pushWaitDanMuList({ mId: ++mId, content: '你好', danName: '小明', user } as never)

let scope: EffectScope
let slots: ReturnType<typeof useBarrage>
beforeEach(() => {
  vi.useFakeTimers()
  setActivePinia(createPinia())
  mId = 0
  scope = effectScope()
  slots = scope.run(useBarrage)!
})
afterEach(() => {
  scope.stop()
  vi.useRealTimers()
  vi.restoreAllMocks()
})

test('bullet comments change tracks, and reuse the slots of those that have left the screen', async () => {
  for (let count = 0; count < 20; count += 1) {
    add()
    await vi.advanceTimersByTimeAsync(100)
  }
  expect(slots).toHaveLength(20)
  const tracks = slots.map(({ track }) => track)
  expect(tracks[0]).toBe(0)
  expect(tracks.filter((track, index) => track === tracks[index + 1])).toEqual([])

  // Longer than the 12 s after which the track returns to 0 and the 14.4 s after which a slot is
  // free.
  await vi.advanceTimersByTimeAsync(15_000)
  expect(useGame().danmuTrack).toBe(0)
  add()
  await nextTick()
  expect(slots).toHaveLength(20)
  expect(slots[0].id).toBe(21)
})

// Comments start 2 s apart and block their track for 5 s. With random number 0, track 0 is
// proposed at 4 s but still blocked, so the third comment takes track 2; at 6 s track 0 is free
// again.
test.each([
  [0, [0, 1, 2, 0, 1, 2]],
  [0.99, [0, 2, 1, 0, 2, 1]],
])(
  'bullet comments avoid tracks on which another has just started (random number %d)',
  async (random, tracks) => {
    vi.spyOn(Math, 'random').mockReturnValue(random)
    while (slots.length < tracks.length) {
      add()
      await vi.advanceTimersByTimeAsync(2000)
    }
    expect(slots.map(({ track }) => track)).toEqual(tracks)
  },
)

test('the first bullet comment of a new game flies, even right after the last one of the old game', async () => {
  add()
  // Stops within the 100 ms pause, while the queue still waits to finish the old comment.
  await vi.advanceTimersByTimeAsync(50)
  useGame().clearWatiDanMuList()
  add()
  await vi.advanceTimersByTimeAsync(200)
  expect([slots.length, useGame().waitDanMuList]).toEqual([2, []])
})
