import { createPinia, setActivePinia } from 'pinia'
import { expect, it, vi } from 'vitest'
import { $API } from '@/api'
import type { TakenSeat } from '@/records'
import { mountPanel } from '@/room/testPanel'
import { useGame } from '@/store'
import CharacterSkill from './characterSkill.vue'
import { assassinate } from './night'

it.each([
  ['was fired', 0, false],
  ['never arrived', 1, true],
])('after a lost answer the room tells that the shot %s', async (_, canKill, staysOpen) => {
  setActivePinia(createPinia())
  const game = useGame()
  const tell = (canKill: number) =>
    game.setGameSelf({ isSelf: 1, userBase: {}, userGame: { seqId: 2, canKill } } as TakenSeat)
  tell(1)
  game.setGameStatus(9000)
  game.setPhaseLeft(60)
  assassinate()
  game.setSelectCharacter([3])
  vi.spyOn($API.gameC, 'skillSubmitAction').mockRejectedValue('lost')
  const refreshStatus = vi.fn(async () => tell(canKill))
  const { page, unmount } = mountPanel(CharacterSkill, {}, { refreshStatus })
  await vi.waitFor(() => {
    page.querySelector<HTMLElement>('.room-button')?.click()
    expect(refreshStatus).toHaveBeenCalled()
  })
  await vi.waitFor(() => expect(game.characterSkillShow).toBe(staysOpen))
  unmount()
})
