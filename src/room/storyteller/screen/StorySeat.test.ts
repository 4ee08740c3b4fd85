/*
 * Mounts a free seat for a spectator in three phases and looks for the invitation.
 */
import { createPinia, setActivePinia } from 'pinia'
import { expect, it } from 'vitest'
import { mountPanel } from '@/room/testPanel'
import { useGame } from '@/store'
import { freeSeat } from '../seatRules'
import StorySeat from './StorySeat.vue'

it.each([
  [1000, true],
  [3000, false],
  [7000, false],
])('in phase %i, a free seat invites a spectator to take it: %s', (phase, isOffered) => {
  setActivePinia(createPinia())
  const game = useGame()
  game.setBolSpectator(true)
  game.setGameStatus(phase)
  // The game hasn't started in phase 3000 either, yet the seat is no longer offered: `isStart`
  // alone can't decide this.
  game.setStart(phase > 3000)
  const { page, unmount } = mountPanel(StorySeat, { avatIndex: 3, userData: freeSeat })
  expect(page.textContent.includes('入座')).toBe(isOffered)
  unmount()
})
