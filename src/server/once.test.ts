import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { storage } from '@/kit'
import { insist, requestOnce, requestReward } from './once'

const http = vi.hoisted(() => vi.fn())
vi.mock('@/kit', async (original) => ({ ...(await original<object>()), http }))

const answer = { status: 200, body: { error: { errno: 200 } } }
const switchTo = (young_status: number) => requestOnce('sync/youngpass', { young_status })
const claim = (taskId: number) => requestReward('task/taskreceivereward', { taskId })
const lose = async (ask: () => Promise<unknown>) => {
  http.mockRejectedValue(new Error('lost'))
  await Promise.all([expect(ask()).rejects.toThrow(), vi.runAllTimersAsync()])
  http.mockResolvedValue(answer)
  return idOf()
}
const idOf = () => http.mock.lastCall![0].query.requestId

beforeEach(() => void vi.useFakeTimers({ now: new Date('2026-05-01T12:00') }))
afterEach(() => {
  vi.useRealTimers()
  vi.clearAllMocks()
})

test('what was done, undone and wanted again is asked for anew', async () => {
  const on = await lose(() => switchTo(1))
  await switchTo(2)
  await switchTo(1)
  expect(idOf()).not.toBe(on)
})

test('each reward stands for itself, and for one day', async () => {
  const first = await lose(() => claim(1))
  await claim(2)
  await claim(1)
  expect(idOf()).toBe(first)

  const yesterday = await lose(() => claim(1))
  vi.setSystemTime(new Date('2026-05-02T12:00'))
  await claim(1)
  expect(idOf()).not.toBe(yesterday)
})

test('an invite code counts once in a life: its answer is still to be had on another day', async () => {
  const bind = () => requestReward('U/bindInviteCode', { inviteCode: 'ABC' })
  const first = await lose(bind)
  vi.setSystemTime(new Date('2026-05-03T12:00'))
  await claim(5)
  await bind()
  expect(idOf()).toBe(first)
})

test("one lost answer of a reward is nobody's business, but silence is", async () => {
  http.mockRejectedValueOnce(new Error('lost')).mockResolvedValue(answer)
  const reply = claim(3)
  await vi.runAllTimersAsync()
  await expect(reply).resolves.toMatchObject({ error: { errno: 200 } })
  const [first, second] = http.mock.calls.map(([{ query }]) => query.requestId)
  expect(second).toBe(first)
})

test('a reward on a line that hangs is given up after one request, which was sent twice', async () => {
  http.mockImplementation(async ({ timeout }) => {
    await new Promise((resolve) => setTimeout(resolve, timeout))
    throw new Error('timeout')
  })
  await Promise.all([expect(claim(4)).rejects.toThrow('timeout'), vi.runAllTimersAsync()])
  expect(http).toHaveBeenCalledOnce()
  expect(http.mock.lastCall![0].again).toBeGreaterThan(0)
})

test('whoever insists gives up in the end', async () => {
  const ask = vi.fn(async () => Promise.reject(new Error('lost')))
  await Promise.all([
    expect(insist(ask, { tries: 3 })).rejects.toThrow('lost'),
    vi.runAllTimersAsync(),
  ])
  expect(ask).toHaveBeenCalledTimes(3)
})

test('nobody is asked for an account that signs out between two tries', async () => {
  storage.set('uid', 'one')
  const ask = vi.fn(async () => Promise.reject(new Error('lost')))
  const answer = expect(insist(ask)).rejects.toThrow('lost')
  await vi.advanceTimersByTimeAsync(100)
  storage.set('uid', 'another')
  await Promise.all([answer, vi.runAllTimersAsync()])
  expect(ask).toHaveBeenCalledTimes(1)
})
