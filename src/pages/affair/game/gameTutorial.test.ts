/*
 * Runs the tutorial page on a fake clock and follows its steps by the name of the sound that is
 * playing.
 */
import { afterEach, expect, it, vi } from 'vitest'
import { nextTick } from 'vue'
import { mountPage } from '../../../../tests/mountPage'
import GameTutorial from './gameTutorial.vue'

const page = vi.hoisted(() => ({ back: vi.fn(), played: '' }))
vi.mock('@/kit', async (original) => ({
  ...(await original<object>()),
  navigateBack: page.back,
  playSound(address: string) {
    // Keeps what follows `/tutorial` in the address, such as `1-1.mp3`.
    page.played = address.split('/tutorial').at(-1)!
    // Stopping clears the name, so an empty `played` means silence.
    return { stop: () => (page.played = '') }
  },
}))

afterEach(() => void vi.useRealTimers())

it('shows the next step after a time, a tap or a return to the page, and closes after the last', async () => {
  vi.useFakeTimers()
  const { host, show, hide } = mountPage(GameTutorial)
  const tap = () => host.querySelector('button')!.click()
  expect(page.played).toBe('1-1.mp3')
  await vi.advanceTimersByTimeAsync(9000)
  expect(page.played).toBe('1-2.mp3')
  tap()
  await vi.advanceTimersByTimeAsync(10_999)
  expect(page.played).toBe('2.mp3')

  hide()
  await vi.advanceTimersByTimeAsync(60_000)
  expect(page.played).toBe('')
  show()
  show()
  expect(page.played).toBe('4.mp3')
  // Long enough to reach the last step, which must stay until the player taps.
  await vi.advanceTimersByTimeAsync(300_000)
  await nextTick()
  expect(host.querySelector('img')!.src).toContain('tutorial15.jpg')
  expect(page.back).not.toHaveBeenCalled()
  tap()
  // A second quick tap must not go back again, or the page below would close too.
  tap()
  expect(page.back).toHaveBeenCalledOnce()
})
