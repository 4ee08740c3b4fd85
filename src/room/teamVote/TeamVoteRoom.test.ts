import { createPinia, setActivePinia } from 'pinia'
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { nextTick, ref } from 'vue'
import { onCloseEnlargedPictures } from '@/room/frame/usePanelStack'
import { mountPanel } from '@/room/testPanel'
import { useGame } from '@/store'
import TeamVoteRoom from './TeamVoteRoom.vue'
import { flagship } from './variant'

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
  for (const way of [['教程'], ['大转盘', '玩法']]) {
    isTurnToSpeak.value = false
    for (const name of way) await tap(name)
    expect(page.querySelector('.sheet')).not.toBeNull()
    shrinkPortrait.mockClear()
    isTurnToSpeak.value = true
    await nextTick()
    expect(shrinkPortrait).toHaveBeenCalled()
    expect(page.querySelector('.tap-locked')).not.toBeNull()
    await vi.advanceTimersByTimeAsync(600)
    expect(page.querySelector('.sheet, .tap-locked')).toBeNull()
  }
  unmount()
})
