import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { effectScope, nextTick, ref } from 'vue'
import { useFrameLater } from './timers'

beforeEach(() => void vi.useFakeTimers())
afterEach(() => {
  vi.unstubAllGlobals()
  vi.useRealTimers()
})

it.each([
  ['a slow phone has painted its frame', (paint: () => void) => setTimeout(paint, 120), 120],
  ['a page that nobody sees has waited for one', () => 0, 250],
])('what may follow a frame later changes when %s', async (_, requestFrame, time) => {
  vi.stubGlobal('requestAnimationFrame', requestFrame)
  const source = ref('old')
  const scope = effectScope()
  const value = scope.run(() => useFrameLater(() => source.value))!
  source.value = 'new'
  await nextTick()
  await vi.advanceTimersByTimeAsync(time - 1)
  expect(value.value).toBe('old')
  await vi.advanceTimersByTimeAsync(2)
  expect(value.value).toBe('new')
  scope.stop()
})
