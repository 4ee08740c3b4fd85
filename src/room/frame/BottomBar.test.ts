/*
 * Checks that the bottom bar tells an empty phase, for which there is no microphone button, from
 * phase 0, for which there is one: a mere test for a falsy phase would mix them up.
 */
import { createPinia, setActivePinia } from 'pinia'
import { expect, it } from 'vitest'
import { mountPanel } from '@/room/testPanel'
import { useGame } from '@/store'
import BottomBar from './BottomBar.vue'

it.each([
  ['before the first status', '', false],
  ['while there is no game yet', 0, true],
  ['while players join', 1000, true],
] as const)('%s (phase "%s"), a player has a microphone button: %s', (_, gameStatus, isThere) => {
  setActivePinia(createPinia())
  useGame().setGameStatus(gameStatus)
  const { page, unmount } = mountPanel(BottomBar, { isSay: false })
  expect(!!page.querySelector('.speak-button')).toBe(isThere)
  unmount()
})
