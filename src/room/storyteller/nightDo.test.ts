/*
 * Mounts the night panel, opens its picture and compares the alternative text with the story
 * tables, so a change of the night order there can't leave the text behind.
 */
import { expect, it } from 'vitest'
import { nextTick } from 'vue'
import { mountPanel } from '@/room/testPanel'
import { firstNight, laterNights } from '../../../art/tables/story'
import NightDo from './nightDo.vue'

it('the alternative text lists the same roles as the picture', async () => {
  const { page, panel, unmount } = mountPanel(NightDo)
  ;(panel as { changeAllShow(): void }).changeAllShow()
  await nextTick()
  const names = (night: typeof firstNight) => night.map(({ name }) => name).join('，')
  expect(page.querySelector('img')!.alt).toBe(
    `首夜：${names(firstNight)}。之后每夜：${names(laterNights)}。`,
  )
  unmount()
})
