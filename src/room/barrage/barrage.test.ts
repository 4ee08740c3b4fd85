import { createPinia, setActivePinia } from 'pinia'
import { afterEach, expect, test, vi } from 'vitest'
import { effectScope } from 'vue'
import { useGame } from '@/store'
import { useBarrage } from './barrage'

afterEach(() => vi.useRealTimers())

test('lines change tracks, and landed ones make room', async () => {
  vi.useFakeTimers()
  setActivePinia(createPinia())
  const scope = effectScope()
  const { slots, add } = scope.run(useBarrage)!
  const line = { content: '你好', name: '小明', avat: '' }

  for (let count = 0; count < 20; count += 1) {
    add(line)
    await vi.advanceTimersByTimeAsync(100)
  }
  expect(slots).toHaveLength(20)
  const tracks = slots.map(({ track }) => track)
  expect(tracks[0]).toBe(0)
  expect(tracks.filter((track, index) => track === tracks[index + 1])).toEqual([])

  await vi.advanceTimersByTimeAsync(15_000)
  expect(useGame().danmuTrack).toBe(0)
  add(line)
  expect(slots).toHaveLength(20)
  expect(slots[0].id).toBe(21)
  scope.stop()
})
