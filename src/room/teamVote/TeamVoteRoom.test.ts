/*
 * Mounts the whole team vote room with a fresh store, while the room's own logic and the gift list
 * are replaced by stubs. One test switches the stubbed speaking turn on and watches open panels
 * and enlarged portraits close. The other sets phase, start flag and spectator flag in the store,
 * and reads the label of the first seat. Timers are fake, so each test must advance the clock
 * itself before delayed changes appear.
 */
import { createPinia, setActivePinia } from 'pinia'
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { nextTick, ref } from 'vue'
import type { SeatUser } from '@/records'
import { onCloseEnlargedPictures } from '@/room/frame/usePanelStack'
import { mountPanel } from '@/room/testPanel'
import { useGame } from '@/store'
import TeamVoteRoom from './TeamVoteRoom.vue'
import { flagship } from './variant'

/**
 * The mock below reads this ref only when the component calls `useTeamVoteRoom`. Vitest hoists
 * `vi.mock` above this line, so reading it directly in the factory could come too early.
 */
const isTurnToSpeak = ref(false)
vi.mock('./useTeamVoteRoom', () => ({
  useTeamVoteRoom: () => ({
    haveRecharge: ref(true),
    isReady: ref(true),
    isSay: ref(false),
    isTurnToSpeak,
    leadsBack: () => true,
    moveTo: () => {},
  }),
}))
vi.mock('@/room/gifts/giftsList.vue', () => ({ default: () => null }))

beforeEach(() => {
  vi.useFakeTimers()
  setActivePinia(createPinia())
  useGame().setGameStatus(7000)
  useGame().setStart(true)
})
afterEach(() => void vi.useRealTimers())

it('closes full-screen panels when the player may speak: they would hide the open microphone', async () => {
  const { page, unmount } = mountPanel(TeamVoteRoom, { variant: flagship })
  const tap = async (name: string) => {
    const buttons = [...page.querySelectorAll('button')]
    buttons
      .find((it) => [it.textContent, it.getAttribute('aria-label')].join().includes(name))!
      .click()
    await vi.advanceTimersByTimeAsync(600)
  }
  const shrinkPortrait = vi.fn()
  onCloseEnlargedPictures(shrinkPortrait)
  // The panel is reached by one tap in the first way and by two taps in sequence in the second.
  for (const way of [['教程'], ['大转盘', '玩法']]) {
    // Back to false first: setting true again in the second round would otherwise be no change,
    // and no watcher would run.
    isTurnToSpeak.value = false
    for (const name of way) await tap(name)
    expect(page.querySelector('.sheet')).not.toBeNull()
    shrinkPortrait.mockClear()
    isTurnToSpeak.value = true
    await nextTick()
    expect(shrinkPortrait).toHaveBeenCalled()
    // Closing takes time: the sheet is still there but locked against taps, and both are gone 600
    // ms later.
    expect(page.querySelector('.tap-locked')).not.toBeNull()
    await vi.advanceTimersByTimeAsync(600)
    expect(page.querySelector('.sheet, .tap-locked')).toBeNull()
  }
  unmount()
})

it.each([
  ['a spectator before a game', true, 1000, '1号空位 入座'],
  ['a player before a game', false, 1000, '1号空位 邀请好友'],
  ['a spectator during a game', true, 7000, '1号空位'],
  ['a player during a game', false, 7000, '1号空位'],
  ['a player after a game', false, 19000, '1号空位'],
])('names free seats for %s', (_, isSpectator, phase, name) => {
  const game = useGame()
  game.setBolSpectator(isSpectator)
  game.setGameStatus(phase)
  // After a game the start flag is false, just as before one, so only the phase tells 19000 from
  // 1000.
  game.setStart(phase === 7000)
  game.setGameUserList({ userNum: 0, user: [{ isEmpty: 1 } as SeatUser] })
  const { page, unmount } = mountPanel(TeamVoteRoom, { variant: flagship })
  expect(page.querySelector('.seats button')!.getAttribute('aria-label')).toBe(name)
  unmount()
})
