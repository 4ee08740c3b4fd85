/*
 * Mounts the hint with a prepared store and compares its text. The rows cover a missing player, a
 * missing storyteller, a player who isn't ready, a full room seen by a player, and the same room
 * seen by the host.
 */
import { createPinia, setActivePinia } from 'pinia'
import { expect, test } from 'vitest'
import { createApp } from 'vue'
import { waitingPhase } from '@/records'
import { useGame } from '@/store'
import WaitingHint from './WaitingHint.vue'

const seats = (ready: readonly (0 | 1)[]) =>
  ready.map((isReady, seqId) => ({ isEmpty: 0, userGame: { seqId, isReady } }))

test.each([
  ['还差1人', [1], { isEmpty: 0 }, 0],
  ['还差说书人', [1, 1], { isEmpty: 1 }, 0],
  ['', [1, 0], { isEmpty: 0 }, 0],
  ['等说书人开始', [1, 1], { isEmpty: 0 }, 0],
  ['', [1, 1], { isEmpty: 0 }, 1],
] as const)(
  'shows "%s" for players with `isReady` %o, storyteller %o and `isHost` %i',
  (text, ready, teller, isHost) => {
    // The app gets the same store that the test fills, and it is filled before mounting, so the
    // first render already has the text.
    const pinia = createPinia()
    setActivePinia(pinia)
    Object.assign(useGame(), {
      gameStatus: waitingPhase,
      gameUserList: { user: seats(ready) },
      storyPlayer: teller,
      gameSelf: { isHost },
    })
    const host = document.createElement('div')
    createApp(WaitingHint, { fewestPlayers: 2, needsStoryteller: true }).use(pinia).mount(host)
    expect(host.textContent).toBe(text)
  },
)
