/*
 * Checks that a page sheet isn't used or closed by taps that were meant for what opened it. The
 * tests advance a fake clock, tap, and read the `tap-locked` class or the `show` value, which the
 * sheet itself changes through `update:show`.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { createApp, h, nextTick, ref } from 'vue'
import PageSheet from './PageSheet.vue'

beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

const open = async () => {
  const show = ref(false)
  const page = document.createElement('div')
  const app = createApp(() =>
    h(PageSheet, {
      show: show.value,
      'onUpdate:show': (shown: boolean) => (show.value = shown),
    }),
  )
  app.mount(page)
  show.value = true
  await nextTick()
  await nextTick()
  const sheet = page.querySelector<HTMLElement>('.page-sheet')!
  return {
    show,
    close: () => app.unmount(),
    tapOutside() {
      const cover = page.querySelector<HTMLElement>('.van-overlay')!
      cover.dispatchEvent(new PointerEvent('pointerdown'))
      cover.click()
    },
    // This event doesn't bubble, so only listeners on the sheet itself, or capturing ones above
    // it, notice it.
    tapIn: () => sheet.dispatchEvent(new PointerEvent('pointerdown')),
    takesTaps: () => !sheet.matches('.tap-locked'),
  }
}

it('a sheet that has opened ignores taps until the player stops tapping quickly', async () => {
  const sheet = await open()
  // Each row is a pause and whether the sheet takes taps after it. Every tap starts the wait anew,
  // so two pauses of 350 ms don't add up to an unlocked sheet.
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

it("a slow double tap on the button that opens a sheet doesn't close the sheet", async () => {
  const sheet = await open()
  // These taps come 450, 900 and 1350 ms after opening. What counts is the pause before each tap,
  // not the total time.
  for (let tap = 0; tap < 3; tap++) {
    await vi.advanceTimersByTimeAsync(450)
    sheet.tapOutside()
    expect(sheet.show.value).toBe(true)
  }
  await vi.advanceTimersByTimeAsync(500)
  sheet.tapOutside()
  await nextTick()
  expect(sheet.show.value).toBe(false)
  // The sheet also ignores taps while it slides away.
  expect(sheet.takesTaps()).toBe(false)
  sheet.close()
})
