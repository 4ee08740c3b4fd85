/*
 * Deals a role in two steps within one phase: first 0, which is no role, then 13. The panel must
 * follow the role itself, because the phase doesn't change the second time.
 */
import { createPinia, setActivePinia } from 'pinia'
import { expect, it } from 'vitest'
import { nextTick } from 'vue'
import { StorytellerPhase } from '@/records'
import { mountPanel } from '@/room/testPanel'
import { useGame } from '@/store'
import SelfRole from './selfRole.vue'

it('shows the role even if it arrives after the phase has begun', async () => {
  setActivePinia(createPinia())
  const { page, unmount } = mountPanel(SelfRole)
  const game = useGame()
  const deal = (selfRole: number) => {
    game.setGameStatus(StorytellerPhase.roleDeal)
    game.setGameSelf({ isHost: 0, userBase: {}, userGame: { selfRole } } as never)
    return nextTick()
  }
  await deal(0)
  await deal(13)
  expect(page.textContent).toContain('厨师')
  unmount()
})
