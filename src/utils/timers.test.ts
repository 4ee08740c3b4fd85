/*
 * Tests `useFrameLater` and `useTapLock` to the millisecond with fake timers. Both run in an
 * effect scope, which stands in for a component and ends their watchers and timers when stopped.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { effectScope, nextTick, ref } from 'vue'
import { useFrameLater, useTapLock } from './timers'

beforeEach(() => void vi.useFakeTimers())
afterEach(() => {
  vi.unstubAllGlobals()
  vi.useRealTimers()
})

it.each([
  ['a slow phone has painted the frame', (paint: () => void) => setTimeout(paint, 120), 120],
  ['a hidden page has waited long enough for a frame', () => 0, 250],
])('a value that may change a frame later changes when %s', async (_, requestFrame, time) => {
  vi.stubGlobal('requestAnimationFrame', requestFrame)
  const source = ref('old')
  const scope = effectScope()
  const value = scope.run(() => useFrameLater(() => source.value))!
  source.value = 'new'
  // The watcher runs in Vue's next flush. Its wait must have begun before the clock moves.
  await nextTick()
  await vi.advanceTimersByTimeAsync(time - 1)
  expect(value.value).toBe('old')
  // Goes 1 ms past the expected time, as `framePainted` starts another timer inside the frame
  // callback.
  await vi.advanceTimersByTimeAsync(2)
  expect(value.value).toBe('new')
  scope.stop()
})

// The lock lasts 400 ms. Taps at 300 and 450 move its end to 700 and then 850. In the second case
// the limit is 3 * 400 = 1200, so the tap at 1150 adds only 50 ms.
it.each([
  ['the player has stopped tapping', [300, 450], [450, 840], 900],
  ['its limit, even if the player keeps tapping', [300, 600, 900, 1150], [1150], 1200],
])('the tap lock ends after %s', async (_, taps, ignoredAt, acceptedAt) => {
  const scope = effectScope()
  const { takesTaps, lockTaps, prolong } = scope.run(() => useTapLock())!
  expect(takesTaps.value).toBe(true)
  lockTaps()
  let now = 0
  // Takes times since `lockTaps`, and advances the clock by the difference.
  const goOnTo = async (time: number) => {
    await vi.advanceTimersByTimeAsync(time - now)
    now = time
  }
  for (const tap of taps) {
    await goOnTo(tap)
    prolong()
  }
  for (const time of ignoredAt) {
    await goOnTo(time)
    expect(takesTaps.value).toBe(false)
  }
  await goOnTo(acceptedAt)
  expect(takesTaps.value).toBe(true)
  scope.stop()
})
