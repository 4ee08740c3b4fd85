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

const press = async (ms: number, props: object) => {
  const taps: string[] = []
  const shown = reactive({
    isSay: false,
    hasWord: false,
    onSay: () => taps.push('say'),
    onOverSay: () => taps.push('over'),
  })
  const { page, unmount } = mountPanel(SpeakButton, shown)
  await vi.advanceTimersByTimeAsync(5000)
  Object.assign(shown, props)
  await nextTick()
  await vi.advanceTimersByTimeAsync(ms)
  const button = page.querySelector('button')!
  button.click()
  unmount()
  return [button.textContent, ...taps]
}

it.each([
  ['opens the microphone', 0, {}, ['点击发言', 'say']],
  ['closes it', 0, { isSay: true }, ['发言中...', 'say']],
  ['does not end a speech that has just begun', 900, { hasWord: true }, ['发言中...']],
  ['ends it later, also without a microphone', 1000, { hasWord: true }, ['发言中...', 'over']],
  ['does nothing for who may not speak', 1000, { hasWord: true, isBanned: true }, ['点击发言']],
])('a tap %s', async (_, ms, props, result) => {
  expect(await press(ms, props)).toEqual(result)
})
