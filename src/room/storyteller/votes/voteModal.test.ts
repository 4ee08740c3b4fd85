/*
 * Checks which phase changes close the panel for choosing the next nominee: it survives the end of
 * a vote, but not the start of a vote or of the night.
 */
import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, expect, it } from 'vitest'
import { nextTick } from 'vue'
import { StorytellerPhase as Phase } from '@/records'
import { mountPanel } from '@/room/testPanel'
import { useGame } from '@/store'
import VoteModal from './voteModal.vue'

beforeEach(() => setActivePinia(createPinia()))

it.each([
  ['a vote ends', Phase.vote, Phase.discussion, true],
  ['a vote begins', Phase.discussion, Phase.vote, false],
  ['the night falls', Phase.vote, Phase.night, false],
])('when %s, the panel for the next nominee stays open: %4$s', async (_, before, phase, isOpen) => {
  const game = useGame()
  // Set before mounting, so that the panel sees only the change under test.
  game.setGameStatus(before)
  const { panel, unmount } = mountPanel(VoteModal)
  ;(panel as { changeAllShow(): void }).changeAllShow()
  game.setGameStatus(phase)
  await nextTick()
  expect(game.showVoteModal).toBe(isOpen)
  unmount()
})
