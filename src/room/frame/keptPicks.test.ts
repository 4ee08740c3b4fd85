/*
 * Checks that a panel in which something is picked can't be closed by accident. Each panel is
 * first opened with nothing picked and closed by a tap outside, then by a step back. After a pick,
 * both must leave it open, and only the panel's own button closes it. The first half shows that it
 * is the pick that makes the difference.
 */
import { createPinia, setActivePinia } from 'pinia'
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import type { Component } from 'vue'
import { $API } from '@/api'
import { pressBack } from '@/kit/pages'
import type { SeatUser } from '@/records'
import GameMenu from '@/room/storyteller/gameMenu.vue'
import SetRole from '@/room/storyteller/board/setRole.vue'
import VoteModal from '@/room/storyteller/votes/voteModal.vue'
import SetLimit from '@/room/teamVote/panels/setLimit.vue'
import { flagship, setVariant } from '@/room/teamVote/variant'
import { mountPanel } from '@/room/testPanel'
import { useGame } from '@/store'
import { handleTapOutside } from './usePanelStack'

beforeEach(() => {
  vi.useFakeTimers()
  setActivePinia(createPinia())
  vi.spyOn($API.game, 'showBulletin').mockRejectedValue(undefined)
})
afterEach(() => {
  vi.useRealTimers()
  vi.restoreAllMocks()
})

// The third entry lists the buttons to tap for a pick, and the last one names the button that
// closes the panel, 关闭 if left out.
it.each<[string, Component, readonly string[], string?]>([
  ['role setup', SetRole, ['厨师'], '返回'],
  ['nomination', VoteModal, []],
  ['size of the room', SetLimit, ['7人']],
  ['end of the game', GameMenu, ['结束对局', '坏人阵营胜利'], '取消'],
])(
  '%s: while something is picked, only its own button closes the panel',
  async (_, component, picks, way = '关闭') => {
    const game = useGame()
    game.setStart(true)
    setVariant(flagship)
    const { page, panel, unmount } = mountPanel(component)
    const { changeAllShow } = panel as { changeAllShow(): void }
    // Lets the panel finish opening or closing, and the time in which a new sheet ignores taps run
    // out.
    const rest = () => vi.advanceTimersByTimeAsync(600)
    const isOpen = () => !!page.querySelector('.sheet')
    const tap = async (name: string) => {
      const buttons = [...page.querySelectorAll('button')]
      // Some buttons show no text, so they are found by their label.
      const names = (button: Element) => [
        button.textContent?.trim(),
        button.getAttribute('aria-label'),
      ]
      buttons.find((button) => names(button).includes(name))!.click()
      await rest()
    }
    const leaves = async (step: () => unknown) => {
      step()
      await rest()
      return !isOpen()
    }

    for (const step of [handleTapOutside, () => pressBack('backbutton')]) {
      changeAllShow()
      await rest()
      expect(await leaves(step)).toBe(true)
    }
    changeAllShow()
    await rest()
    for (const pick of picks) await tap(pick)
    // The nomination has no button to tap here: its pick is a seat in the store, set while the
    // panel is open.
    if (!picks.length)
      game.setSelVotePlayer({ isEmpty: 0, userBase: {}, userGame: { seqId: 2 } } as SeatUser)
    await rest()
    expect(await leaves(handleTapOutside)).toBe(false)
    expect(await leaves(() => pressBack('backbutton'))).toBe(false)
    await tap(way)
    expect(isOpen()).toBe(false)
    unmount()
  },
)
