/*
 * Tests the ranking page with replies that arrive in the wrong order and with families that share
 * a name. The page is mounted with its own Pinia store, and `ranklist` is replaced either by
 * promises that the test resolves by hand or by two fixed pages of results.
 */
import { createPinia } from 'pinia'
import { expect, test, vi } from 'vitest'
import { createApp } from 'vue'
import { $API } from '@/api'
import Paihangbang from './paihangbang.vue'

test("the place of the player's family belongs to the open ranking", async () => {
  const answers: ((curFamilyRank: number) => void)[] = []
  vi.spyOn($API.jiazu, 'ranklist').mockImplementation(
    () =>
      new Promise((resolve) =>
        answers.push((curFamilyRank) =>
          resolve({
            error: { errno: 200 },
            rankList: [],
            curFamilyRank,
            curFamilyData: { family_name: '夜莺', family_image: '' },
          } as never),
        ),
      ),
  )
  const host = document.createElement('div')
  createApp(Paihangbang).use(createPinia()).mount(host)
  const total = [...host.querySelectorAll('button')].find((tab) => tab.textContent === '总榜')!
  total.click()
  await vi.waitFor(() => expect(answers).toHaveLength(2))
  // `answers[0]` belongs to the ranking opened at the start, `answers[1]` to the tab just tapped.
  // The newer one is answered first, and the older one must then be ignored.
  answers[1](42)
  await vi.waitFor(() => expect(host.textContent).toContain('42'))
  answers[0](17)
  // Gives the late reply time to be rendered; otherwise the check would pass too early.
  await new Promise((resolve) => setTimeout(resolve))
  expect(host.textContent).toContain('42')
  // A tap on the open tab reloads its ranking.
  total.click()
  expect(answers).toHaveLength(3)
})

test('families with the same name have separate places', async () => {
  const family = (total_activation_count: number) => ({
    family_name: '夜莺',
    family_image: '',
    total_activation_count,
  })
  const boards = [[9, 8, 7, 6, 5], [4]]
  vi.spyOn($API.jiazu, 'ranklist').mockImplementation(
    async ({ page }) =>
      ({
        error: { errno: 200 },
        rankList: (boards[Number(page) - 1] ?? []).map(family),
      }) as never,
  )
  const host = document.createElement('div')
  createApp(Paihangbang).use(createPinia()).mount(host)
  const places = () =>
    [...host.querySelectorAll('.paged-list .place')].map((one) => one.textContent)
  // Six families fill two pages. The first three places appear outside `.paged-list`, which leaves
  // 4 to 6 for the families with 6, 5 and 4 points.
  await vi.waitFor(() => expect(places()).toEqual(['4', '5', '6']))
})
