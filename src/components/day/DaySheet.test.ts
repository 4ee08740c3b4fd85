/*
 * Mounts `DaySheet` in an app that holds `show` and takes over what the sheet emits. A tap beside
 * it right after opening must not close it; the same tap 500 ms later must. Fake timers skip that
 * delay.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { createApp, h, nextTick, ref } from 'vue'
import DaySheet from './DaySheet.vue'

beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

it('stays open for the second tap of the finger that opened it', async () => {
  const show = ref(false)
  const page = document.createElement('div')
  const app = createApp(() =>
    h(DaySheet, { show: show.value, 'onUpdate:show': (shown: boolean) => (show.value = shown) }),
  )
  app.mount(page)
  const tapBeside = () => page.querySelector<HTMLElement>('.van-overlay')!.click()
  show.value = true
  await nextTick()
  await nextTick()
  tapBeside()
  expect(show.value).toBe(true)
  await vi.advanceTimersByTimeAsync(500)
  tapBeside()
  expect(show.value).toBe(false)
  app.unmount()
})
