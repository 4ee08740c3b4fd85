/*
 * Mounts the task page with one finished task and loses the reply to its claim. The page then has
 * to ask for the task list again, and may congratulate the player only if that list marks the
 * reward as received.
 */
import { expect, it, vi } from 'vitest'
import type { TaskItem } from '@/records'
import { claimOrToast, fetchOrToast } from '@/server/requestOrToast'
import { mountPage } from '../../../../tests/mountPage'
import TaskPage from './task.vue'

vi.mock('@/server/requestOrToast', () => ({ fetchOrToast: vi.fn(), claimOrToast: vi.fn() }))

const error = { errno: 200, errmsg: '', usermsg: '' }

it.each([
  ['was given', 1],
  ['was not given', 0],
])(
  'if the reply to a claim is lost, a reward that %s is shown %i times',
  async (_, task_receive_reward) => {
    const done = { task_id: 7, task_complete_status: 1, reward_diamonds: 40 } as TaskItem
    const tasks = (changes = {}) => ({ error, taskList: [{ ...done, ...changes }] }) as never
    vi.mocked(fetchOrToast).mockResolvedValue(tasks())
    // Resolving to undefined stands for the lost reply. The reset also erases the calls made while
    // mounting, so the later wait for the task list can only be met by a request made after the
    // claim.
    vi.mocked(claimOrToast).mockImplementation(async () => {
      vi.mocked(fetchOrToast).mockReset().mockResolvedValue(tasks({ task_receive_reward }))
      return undefined
    })
    const { host } = mountPage(TaskPage)
    const button = () =>
      [...host.querySelectorAll('button')].find((one) => one.textContent === '领取')
    await vi.waitFor(() => expect(button()).toBeDefined())
    button()!.click()
    await vi.waitFor(() => expect(fetchOrToast).toHaveBeenCalledWith('task/taskdailylist'))
    await new Promise((resolve) => setTimeout(resolve))
    expect(document.body.textContent.includes('恭喜获得')).toBe(task_receive_reward === 1)
  },
)
