/*
 * Checks when an opened day sheet begins to react to taps, on its content and on the overlay
 * around it. `open` mounts the sheet closed and then shows it, and fake timers set the exact
 * pauses between taps.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { createApp, h, nextTick, ref } from 'vue'
import DaySheet from './DaySheet.vue'

beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

const open = async () => {
  const show = ref(false)
  const page = document.createElement('div')
  const app = createApp(() =>
    h(DaySheet, {
      show: show.value,
      'onUpdate:show': (shown: boolean) => (show.value = shown),
    }),
  )
  app.mount(page)
  show.value = true
  await nextTick()
  await nextTick()
  const sheet = page.querySelector<HTMLElement>('.day-sheet')!
  return {
    show,
    close: () => app.unmount(),
    tapOutside() {
      const cover = page.querySelector<HTMLElement>('.van-overlay')!
      // `click()` fires no pointer events, so a full tap needs both.
      cover.dispatchEvent(new PointerEvent('pointerdown'))
      cover.click()
    },
    tapIn: () => sheet.dispatchEvent(new PointerEvent('pointerdown')),
    takesTaps: () => !sheet.matches('.tap-locked'),
  }
}

it('what a sheet shows takes taps once quick ones are over', async () => {
  const sheet = await open()
  // The second check comes 700 ms after opening, yet the sheet is still locked, because the tap at
  // 350 ms has restarted the wait. Only 420 ms without a tap unlock it.
  for (const [pause, takesTaps] of [
    [350, false],
    [350, false],
    [420, true],
  ] as const) {
    await vi.advanceTimersByTimeAsync(pause)
    expect(sheet.takesTaps()).toBe(takesTaps)
    sheet.tapIn()
  }
  sheet.close()
})

it('a slow double tap on what opens a sheet leaves it open', async () => {
  const sheet = await open()
  for (let tap = 0; tap < 3; tap++) {
    await vi.advanceTimersByTimeAsync(450)
    sheet.tapOutside()
    expect(sheet.show.value).toBe(true)
  }
  // Taps after pauses of 450 ms were ignored; after 500 ms, the same tap closes the sheet.
  await vi.advanceTimersByTimeAsync(500)
  sheet.tapOutside()
  await nextTick()
  expect(sheet.show.value).toBe(false)
  // Nor does the next tap use it while it slides away.
  expect(sheet.takesTaps()).toBe(false)
  sheet.close()
})
