/*
 * Mounts the board with three stored missions and checks that each button tells the result in its
 * label and its icon.
 */
import { createPinia, setActivePinia } from 'pinia'
import { expect, it } from 'vitest'
import { mountPanel } from '@/room/testPanel'
import { useGame } from '@/store'
import { flagship, setVariant } from '../variant'
import StartBoard from './startBoard.vue'

it('shows the result of a mission by text and icon, not only by colour', () => {
  setActivePinia(createPinia())
  setVariant(flagship)
  // 1 means success and 2 failure; 0 is a mission without a result, which must show neither word
  // nor icon.
  const mission = (isSuccess: number) => ({ taskTeamNum: 2, isSuccess })
  useGame().$patch({ taskResult: { 1: mission(1), 2: mission(2), 3: mission(0) } } as never)
  const { page, unmount } = mountPanel(StartBoard)
  const told = [...page.querySelectorAll('nav button')].map((button) => [
    /成功|失败/.exec(button.getAttribute('aria-label')!)?.[0],
    /agree|oppose/.exec(button.innerHTML)?.[0],
  ])
  expect(told).toEqual([
    ['成功', 'agree'],
    ['失败', 'oppose'],
    [undefined, undefined],
  ])
  unmount()
})
