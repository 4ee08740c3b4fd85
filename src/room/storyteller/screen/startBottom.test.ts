/*
 * Taps the switch for day and night while the request fails and the following status is held back,
 * and counts the requests sent.
 */
import { createPinia, setActivePinia } from 'pinia'
import { expect, it, vi } from 'vitest'
import { $API } from '@/api'
import { mountPanel } from '@/room/testPanel'
import { useGame } from '@/store'
import StartBottom from './startBottom.vue'

it('after a lost reply, the button for day and night waits for the next status', async () => {
  vi.useFakeTimers()
  setActivePinia(createPinia())
  useGame().setIsStoryteller(true)
  const send = vi.spyOn($API.game, 'ostravelDNSwitch').mockRejectedValue(undefined)
  let show = () => {}
  // The refresh stays pending until the test calls `show`, which stands for the arrival of the
  // next status.
  const refreshStatus = () => new Promise<void>((resolve) => (show = resolve))
  const { page, unmount } = mountPanel(StartBottom, {}, { refreshStatus })
  const tap = async () => {
    page.querySelector<HTMLElement>('.switch')!.click()
    await vi.advanceTimersByTimeAsync(600)
  }
  await vi.advanceTimersByTimeAsync(600)
  await tap()
  await tap()
  useGame().setCurrentGameTime('night')
  show()
  // Advancing by 0 ms runs the promise callbacks that `show` has released, before the next tap.
  await vi.advanceTimersByTimeAsync(0)
  await tap()
  expect(send).toHaveBeenCalledTimes(1)
  await tap()
  expect(send).toHaveBeenCalledTimes(2)
  unmount()
  vi.useRealTimers()
})
