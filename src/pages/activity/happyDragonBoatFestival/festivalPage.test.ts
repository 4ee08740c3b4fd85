/*
 * Tests the festival page with faked server calls: what the task panel shows while its request is
 * pending, and whether a draw that failed in one festival affects the next.
 */
import { expect, it, vi } from 'vitest'
import { nextTick } from 'vue'
import { $API } from '@/api'
import { mountPage } from '../../../../tests/mountPage'
import FestivalPage from './index.vue'

vi.mock('@/kit', async (original) => ({
  ...(await original<object>()),
  toast: () => {},
}))

const ok = { error: { errno: 200, errmsg: '', usermsg: '' } }
const open = (acitivity_id = '') => mountPage(FestivalPage, {}, { acitivity_id }).host
const tap = (host: Element, text: string) =>
  [...host.querySelectorAll('button')].find((one) => one.textContent === text)!.click()

it('shows no connection error while the tasks are loading', async () => {
  vi.spyOn($API.activity, 'getNewyeartypeactivity').mockResolvedValue(ok as never)
  const tasks = vi.spyOn($API.activity, 'getNewyeartasklist')
  // The request fails after 50 ms, which leaves time to look at the panel while it is still
  // loading.
  tasks.mockImplementationOnce(
    () => new Promise((_, fail) => setTimeout(() => fail(new Error('lost')), 50)),
  )
  const host = open()
  tap(host, '完成任务')
  await nextTick()
  expect(host.textContent).not.toContain('连接不上服务器')
  // The same text must appear once the request has failed, which proves that the check above
  // looked for the right words.
  await vi.waitFor(() => expect(host.textContent).toContain('连接不上服务器'))
})

it("doesn't mistake a new draw for another festival's draw whose reply was lost", async () => {
  const left: Record<string, number> = { 1: 5, 2: 5 }
  const activity = vi.spyOn($API.activity, 'getNewyeartypeactivity')
  // The count is read anew at each call, so the change to `left` at the end of a round is visible
  // to the second page.
  activity.mockImplementation(async ({ id }) => ({ ...ok, surplusRaffleCount: left[id] }) as never)
  vi.spyOn($API.activity, 'getNewyeartasklist').mockResolvedValue(ok)
  const raffle = vi.spyOn($API.activity, 'getNewyeartyperaffle').mockRejectedValue(undefined)

  for (const id of ['1', '2']) {
    const host = open(id)
    await vi.waitFor(() => expect(host.querySelector('h2')!.textContent).toContain('5'))
    tap(host, '立即抽奖')
    // The second round passes only if a request with id 2 goes out.
    await vi.waitFor(() => expect(raffle.mock.lastCall?.[0].id).toBe(id))
    // Only now does the server count the first festival's draw, whose reply was lost.
    left[1] = 4
  }
})
