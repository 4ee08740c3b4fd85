/*
 * Moves the store through phases and checks when `.start` is in the page.
 */
import { createPinia, setActivePinia } from 'pinia'
import { expect, it, vi } from 'vitest'
import { mountPanel } from '@/room/testPanel'
import { useGame } from '@/store'
import StartAnime from './startAnime.vue'

it('the start animation is shown to players who waited for the game, but not after a reload', async () => {
  vi.useFakeTimers()
  setActivePinia(createPinia())
  const game = useGame()
  const { page, unmount } = mountPanel(StartAnime, { phase: 3000 })
  const shows = async (phase: number) => {
    game.setGameStatus(phase)
    await vi.advanceTimersByTimeAsync(100)
    return !!page.querySelector('.start')
  }
  // The elements are awaited in order. The first 3000 is like a reload into a running game; the
  // second follows the waiting phase 1000, so only it shows the animation.
  expect([await shows(3000), await shows(1000), await shows(3000)]).toEqual([false, false, true])
  unmount()
  vi.useRealTimers()
})
