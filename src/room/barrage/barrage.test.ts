import { createPinia, setActivePinia } from 'pinia'
import { afterEach, expect, test, vi } from 'vitest'
import { effectScope, nextTick } from 'vue'
import { useGame } from '@/store'
import { useBarrage } from './barrage'

afterEach(() => vi.useRealTimers())

test('lines change tracks, and landed ones make room', async () => {
  vi.useFakeTimers()
  setActivePinia(createPinia())
  const scope = effectScope()
  const slots = scope.run(useBarrage)!
  const user = { userBase: { cdnPortraitUrl: '' } }
  let mId = 0
  const add = () =>
    useGame().pushWaitDanMuList({ mId: ++mId, content: '你好', danName: '小明', user } as never)

  for (let count = 0; count < 20; count += 1) {
    add()
    await vi.advanceTimersByTimeAsync(100)
  }
  expect(slots).toHaveLength(20)
  const tracks = slots.map(({ track }) => track)
  expect(tracks[0]).toBe(0)
  expect(tracks.filter((track, index) => track === tracks[index + 1])).toEqual([])

  await vi.advanceTimersByTimeAsync(15_000)
  expect(useGame().danmuTrack).toBe(0)
  add()
  await nextTick()
  expect(slots).toHaveLength(20)
  expect(slots[0].id).toBe(21)
  scope.stop()
})
