/*
 * Taps a mounted speak button under a fake clock and checks its text and the events it emits.
 * `show` mounts the button with reactive props whose handlers record the events, and its `press`
 * changes the props, lets time pass and then taps, so that a result can depend on how long ago
 * something changed.
 */
import { createPinia, setActivePinia } from 'pinia'
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { nextTick, reactive } from 'vue'
import { mountPanel } from '@/room/testPanel'
import SpeakButton from './SpeakButton.vue'

beforeEach(() => {
  vi.useFakeTimers()
  setActivePinia(createPinia())
})
afterEach(() => vi.useRealTimers())

const show = () => {
  const taps: string[] = []
  const shown = reactive({
    isSay: false,
    isTurnToSpeak: false,
    onSay: () => taps.push('say'),
    onOverSay: () => taps.push('over'),
  })
  const { page, unmount } = mountPanel(SpeakButton, shown)
  const button = page.querySelector('button')!
  /** Changes the props, waits, and taps. Returns the button's text and the emitted events. */
  const press = async (ms: number, props: object = {}) => {
    Object.assign(shown, props)
    // The button must see the new props before the clock moves, so that `ms` counts from the
    // change.
    await nextTick()
    await vi.advanceTimersByTimeAsync(ms)
    button.click()
    // `splice(0)` empties the record, so a press reports only its own events.
    return [button.textContent, ...taps.splice(0)]
  }
  return { press, unmount }
}

it.each([
  ['opens the microphone', 0, {}, ['点击发言', 'say']],
  ['closes the microphone', 0, { isSay: true }, ['发言中...', 'say']],
  ["doesn't end a speech that has just begun", 900, { isTurnToSpeak: true }, ['发言中...']],
  [
    'ends a speech later, even if the microphone is closed',
    1000,
    { isTurnToSpeak: true },
    ['发言中...', 'over'],
  ],
  [
    'does nothing if the player may not speak',
    1000,
    { isTurnToSpeak: true, isBanned: true },
    ['点击发言'],
  ],
])('a tap %s', async (_, ms, props, result) => {
  const { press, unmount } = show()
  // Puts the mounting well behind, so that in the 900 ms case only the fresh turn can hold the tap
  // back.
  await vi.advanceTimersByTimeAsync(5000)
  expect(await press(ms, props)).toEqual(result)
  unmount()
})

it("a tap doesn't end the speech within a second of another tap or a microphone change", async () => {
  const { press, unmount } = show()
  const ends = async (...now: Parameters<typeof press>) => (await press(...now)).includes('over')
  expect(await ends(1000, { isTurnToSpeak: true })).toBe(true)
  expect(await ends(900)).toBe(false)
  expect(await ends(1000)).toBe(true)
  await vi.advanceTimersByTimeAsync(1000)
  // At this tap, 1900 ms have passed since the last one, so only the microphone change 900 ms ago
  // can block it.
  expect(await ends(900, { isSay: true })).toBe(false)
  await vi.advanceTimersByTimeAsync(1000)
  expect(await ends(900, { isSay: false })).toBe(false)
  unmount()
})
