import { afterEach, expect, it, vi } from 'vitest'
import { createApp, nextTick } from 'vue'
import GameTutorial from './gameTutorial.vue'

const page = vi.hoisted(() => ({ show: () => {}, hide: () => {}, back: vi.fn(), played: '' }))
vi.mock('@/kit', async (original) => ({
  ...(await original<object>()),
  onShow: (hook: () => void) => (page.show = hook),
  onHide: (hook: () => void) => (page.hide = hook),
  onUnload() {},
  navigateBack: page.back,
  playSound(address: string) {
    page.played = address.split('/tutorial').at(-1)!
    return { stop: () => (page.played = '') }
  },
}))

afterEach(() => void vi.useRealTimers())

it('goes on by itself, by a tap and after a pause, and back once at its end', async () => {
  vi.useFakeTimers()
  const host = document.createElement('div')
  createApp(GameTutorial).mount(host)
  const tap = () => host.querySelector('button')!.click()
  page.show()
  expect(page.played).toBe('1-1.mp3')
  await vi.advanceTimersByTimeAsync(9000)
  expect(page.played).toBe('1-2.mp3')
  tap()
  await vi.advanceTimersByTimeAsync(10_999)
  expect(page.played).toBe('2.mp3')

  page.hide()
  await vi.advanceTimersByTimeAsync(60_000)
  expect(page.played).toBe('')
  page.show()
  page.show()
  expect(page.played).toBe('4.mp3')
  await vi.advanceTimersByTimeAsync(300_000)
  await nextTick()
  expect(host.querySelector('img')!.src).toContain('tutorial15.jpg')
  expect(page.back).not.toHaveBeenCalled()
  tap()
  tap()
  expect(page.back).toHaveBeenCalledOnce()
})
