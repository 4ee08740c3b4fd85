/*
 * Checks the task list of a family: which state each task shows, and that an invitation is
 * reported only if it was sent. The sharing function is a mock, so each case decides whether the
 * player went through with it.
 */
import { expect, test, vi } from 'vitest'
import { $API } from '@/api'
import type { Family } from '@/records'
import { mountPage } from '../../../../../tests/mountPage'
import FamilyTasks from './FamilyTasks.vue'

const share = vi.hoisted(() => vi.fn())
vi.mock('@/kit', async (original) => ({
  ...(await original<object>()),
  hasApp: async () => true,
  share,
}))
vi.mock('@/server/requestOrToast', () => ({ fetchOrToast: async () => {} }))

const open = () => mountPage(FamilyTasks, { info: {} as Family }).host

test('a task keeps its button until the reward is claimed', async () => {
  const error = { errno: 200, errmsg: '', usermsg: '' }
  // Each pair says whether the task is complete and whether its reward was received: unfinished,
  // finished but unclaimed, and claimed.
  const taskList = [
    [0, 0],
    [1, 0],
    [1, 1],
  ].map(([task_complete_status, task_receive_reward]) => ({
    task_name: `${task_complete_status}${task_receive_reward}`,
    task_complete_status,
    task_need_degree: 1,
    task_receive_reward,
    task_router: 1,
  }))
  vi.spyOn($API.jiazu, 'taskfamilydailylist').mockResolvedValue({ error, taskList } as never)
  const host = open()
  // The rows must appear in this order. The `s` flag lets the dots match line breaks between them
  // too.
  await vi.waitFor(() => expect(host.textContent).toMatch(/0\/1.*前往.*1\/1.*前往.*1\/1.*已领取/s))
})

test.each([
  ['was sent', 1],
  ['was not sent', 0],
])('an invitation that %s counts for its task %i times', async (_, times) => {
  const error = { errno: 200, errmsg: '', usermsg: '' }
  const taskList = [{ task_name: '邀请好友一起玩', task_router: 4 }] as never
  const list = vi.spyOn($API.jiazu, 'taskfamilydailylist').mockResolvedValue({ error, taskList })
  const report = vi.spyOn($API.user, 'reportShare').mockReset().mockResolvedValue({ error })
  // An exception stands for a player who cancels. No report and no reload may follow then.
  share.mockReset().mockImplementation(async () => {
    if (!times) throw new Error('cancelled')
  })
  // Spying on a method again returns the existing spy, so the calls from earlier tests would
  // otherwise be counted.
  list.mockClear()
  const host = open()
  await vi.waitFor(() => expect(host.querySelector('.primary')).toBeTruthy())
  host.querySelector<HTMLElement>('.primary')!.click()
  await vi.waitFor(() => expect(share).toHaveBeenCalledOnce())
  // Gives a report and a reload time to happen, so that a count of 0 means something.
  await new Promise((resolve) => setTimeout(resolve))
  // After an invitation was sent, the list of tasks reloads at once.
  expect([report.mock.calls.length, list.mock.calls.length]).toEqual([times, 1 + times])
})
