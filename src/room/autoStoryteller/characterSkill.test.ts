/*
 * Checks what closes the skill panel and what leaves it open: a lost reply, a nomination, the back
 * key and the close button. Whether the panel is open is kept in the store, so the tests open it
 * with the functions from `night` and then read `characterSkillShow`.
 */
import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, expect, it, vi } from 'vitest'
import { nextTick } from 'vue'
import { $API } from '@/api'
import { pressBack } from '@/kit/pages'
import { StoryRole, type TakenSeat } from '@/records'
import { mountPanel } from '@/room/testPanel'
import { useGame } from '@/store'
import CharacterSkill from './characterSkill.vue'
import { openShootingPanel, beginStep } from './night'

beforeEach(() => setActivePinia(createPinia()))

it.each([
  ['was fired', 0, false],
  ['never arrived', 1, true],
])('after a lost reply, the next status shows that the shot %s', async (_, canKill, staysOpen) => {
  const game = useGame()
  // Plays the part of a status from the server: `canKill` 1 means that the shot is still
  // available.
  const tell = (canKill: number) =>
    game.setGameSelf({ isSelf: 1, userBase: {}, userGame: { seqId: 2, canKill } } as TakenSeat)
  tell(1)
  game.setGameStatus(9000)
  game.setPhaseLeft(60)
  openShootingPanel()
  game.setSelectCharacter([3])
  vi.spyOn($API.gameC, 'skillSubmitAction').mockRejectedValue('lost')
  const refreshStatus = vi.fn(async () => tell(canKill))
  const { page, unmount } = mountPanel(CharacterSkill, {}, { refreshStatus })
  // Clicks again on every retry, until a click has led to the failed request and then to the
  // refresh.
  await vi.waitFor(() => {
    page.querySelector<HTMLElement>('.room-button')?.click()
    expect(refreshStatus).toHaveBeenCalled()
  })
  await vi.waitFor(() => expect(game.characterSkillShow).toBe(staysOpen))
  unmount()
})

it('the panel closes when the player begins a nomination', async () => {
  const game = useGame()
  const { unmount } = mountPanel(CharacterSkill)
  openShootingPanel()
  game.setShowVoteModal(true)
  await nextTick()
  // Opening the panel had set both flags, so both must be reset, or the room would stay in target
  // selection.
  expect([game.characterSkillShow, game.skillSelection]).toEqual([false, false])
  unmount()
})

it.each([
  ["doesn't close the panel of a role that acts at night", () => beginStep(14_000), true],
  ["closes the killer's panel before a target is chosen", openShootingPanel, false],
  [
    "doesn't close the killer's panel once a target is chosen",
    () => [openShootingPanel(), useGame().setSelectCharacter([3])],
    true,
  ],
])('the back key %s', async (_, begin, staysOpen) => {
  const game = useGame()
  const userGame = { seqId: 2, showRole: StoryRole.demon }
  game.setGameSelf({ isSelf: 1, userBase: {}, userGame } as TakenSeat)
  game.setPhaseLeft(60)
  const { page, unmount } = mountPanel(CharacterSkill)
  // Must follow `setGameSelf`, because `beginStep` reads the role from the store.
  begin()
  await nextTick()
  // The key counts as handled even when the panel stays open.
  expect(pressBack('backbutton')).toBe(true)
  expect(game.characterSkillShow).toBe(staysOpen)
  // Unlike the back key, the close button works in all three cases.
  page.querySelector<HTMLElement>('[aria-label="关闭"]')!.click()
  expect(game.characterSkillShow).toBe(false)
  unmount()
})
