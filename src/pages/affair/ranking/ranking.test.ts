/*
 * Tests the ranking page with a faked server: replies that arrive in the wrong order, and a tap on
 * a player's name.
 */
import { createPinia } from 'pinia'
import { expect, it, vi } from 'vitest'
import { createApp } from 'vue'
import { openPlayerPage } from '@/account/openPlayerPage'
import { $API } from '@/api'
import type { ApiReply, RankReply } from '@/records'
import Ranking from './ranking.vue'

vi.mock('@/account/openPlayerPage', () => ({ openPlayerPage: vi.fn() }))

const board = (name: string) =>
  ({
    error: { errno: 200 },
    rankList: [1, 2, 3, 4].map((user_id) => ({ user_id, nick_name: `${name}${user_id}` })),
  }) as unknown as ApiReply<RankReply>

it("doesn't show a ranking that arrives late under another tab", async () => {
  // Collects the functions that answer the requests, so the test decides when and in which order
  // replies arrive.
  const answers: ((reply: ApiReply<RankReply>) => void)[] = []
  vi.spyOn($API.user, 'getRanklist').mockImplementation(
    () => new Promise((answer) => answers.push(answer)),
  )
  const page = document.createElement('div')
  const app = createApp(Ranking).use(createPinia())
  app.mount(page)
  const tab = [...page.querySelectorAll('button')].find(({ textContent }) =>
    /魅力榜/.test(textContent),
  )
  tab!.click()
  // The first request comes from opening the page, the second from the tap on the tab.
  await vi.waitFor(() => expect(answers).toHaveLength(2))
  // The newer request is answered first; the older reply then arrives under the wrong tab and must
  // be dropped.
  answers[1](board('charm'))
  answers[0](board('week'))
  await vi.waitFor(() => expect(page.textContent).toContain('charm4'))
  expect(page.textContent).not.toContain('week')
  app.unmount()
})

it("a tap on a name on the podium opens that player's page", async () => {
  vi.spyOn($API.user, 'getRanklist').mockResolvedValue(board('week'))
  const page = document.createElement('div')
  const app = createApp(Ranking).use(createPinia())
  app.mount(page)
  // Searches again at each call, because the name isn't on the page until the reply has been
  // rendered.
  const name = () => [...page.querySelectorAll('b')].find((one) => one.textContent === 'week2')
  await vi.waitFor(() => expect(name()).toBeDefined())
  name()!.click()
  expect(openPlayerPage).toHaveBeenCalledWith(2)
  app.unmount()
})
