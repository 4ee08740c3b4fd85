/*
 * Checks when a repeated change keeps its `requestId` and when it gets a new one, by reading the
 * ids that reach a mocked `http`. A typical test loses a reply with `lose`, moves the fake clock
 * or sends something else, repeats the change and compares the ids. Unanswered changes live in a
 * map of the module and unanswered rewards in `storage`; neither is emptied between these tests,
 * so what one leaves pending is still there for the next.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { storage } from '@/kit'
import type { Params } from './request'
import { hasUnansweredClaim, requestOnce, requestReward, retry } from './once'

const http = vi.hoisted(() => vi.fn())
vi.mock('@/kit', async (original) => ({ ...(await original<object>()), http }))

/** By returning the `requestId`, the server shows that it carries out each change only once. */
const answer = async ({ query: { requestId } }: { query: Params }) => ({
  status: 200,
  body: { error: { errno: 200 }, requestId },
})
const switchTo = (young_status: number) => requestOnce('sync/youngpass', { young_status })
const claim = (taskId: number) => requestReward('task/taskreceivereward', { taskId })
const bind = (inviteCode: string) => requestReward('U/bindInviteCode', { inviteCode })
/**
 * Makes one change fail for good and returns the id it was sent with. `rejects` is attached before
 * the timers run, so that the failure is handled when it comes. Afterwards the server answers
 * again.
 */
const lose = async (ask: () => Promise<unknown>) => {
  http.mockRejectedValue(new Error('lost'))
  await Promise.all([expect(ask()).rejects.toThrow(), vi.runAllTimersAsync()])
  http.mockImplementation(answer)
  return idOf()
}
const idOf = () => http.mock.lastCall![0].query.requestId

beforeEach(() => void vi.useFakeTimers({ now: new Date('2026-05-01T12:00Z') }))
afterEach(() => {
  vi.useRealTimers()
  vi.clearAllMocks()
})

test('a change gets a new id if the player has undone it since the lost reply', async () => {
  const on = await lose(() => switchTo(1))
  // This change has other content, so it replaces the pending one of the same path, and its reply
  // clears the entry. With the old id, the server could return the first result instead of
  // switching again.
  await switchTo(2)
  await switchTo(1)
  expect(idOf()).not.toBe(on)
})

test.each([
  [59_000, true],
  [60_000, false],
])(
  '%i ms after the first try, a party room is created with the same id: %s',
  async (ms, isSame) => {
    const found = () => requestOnce('z/Createamuse', { roomName: '树洞' })
    const start = Date.now()
    const first = await lose(found)
    // A second loss must not extend the minute, which counts from the first try. If it did, the
    // request at 60 s would be only 30 s old and would keep its id.
    vi.setSystemTime(start + 30_000)
    await lose(found)
    vi.setSystemTime(start + ms)
    await found()
    expect(idOf() === first).toBe(isSame)
  },
)

test('each reward has its own id, which is kept for one day', async () => {
  const first = await lose(() => claim(1))
  // Pending rewards are stored by path and data, so a claim for another task doesn't displace the
  // first one.
  await claim(2)
  await claim(1)
  expect(idOf()).toBe(first)

  // The day of the servers ends at midnight in China, which is 16:00 UTC.
  vi.setSystemTime(new Date('2026-05-01T15:50Z'))
  const yesterday = await lose(() => claim(1))
  vi.setSystemTime(new Date('2026-05-01T16:00Z'))
  await claim(1)
  expect(idOf()).not.toBe(yesterday)
})

test('an invite code keeps its id on other days, because it counts only once', async () => {
  const first = await lose(() => bind('ABC'))
  vi.setSystemTime(new Date('2026-05-03T12:00'))
  // Another claim on a later day rewrites the stored ids under the new day. The code's id must
  // survive that as well as the reading.
  await claim(5)
  await bind('ABC')
  expect(idOf()).toBe(first)
})

test('an accepted invite code ends the retries of earlier ones, a refused one does not', async () => {
  await lose(() => bind('ABC'))
  // A refusal is a reply too: it ends the claim for DEF, but the one for ABC stays pending until
  // some code is accepted.
  http.mockResolvedValueOnce({ status: 200, body: { error: { errno: 500 } } })
  await bind('DEF')
  expect(hasUnansweredClaim('U/bindInviteCode')).toBe(true)
  await bind('GHI')
  expect(hasUnansweredClaim('U/bindInviteCode')).toBe(false)
})

test.each([
  ['repeated if the server recognises repeated requests', answer, 'heard', 2],
  [
    'reported if the server may refuse a second request',
    async () => ({ status: 200, body: { error: { errno: 200 } } }),
    'lost',
    1,
  ],
])('a reward whose connection breaks after 4 s is %s', async (_, server, end, requests) => {
  http.mockImplementation(server)
  // An answered request comes first, so that the client can see whether this server returns the
  // `requestId`.
  await switchTo(1)
  http.mockClear().mockImplementationOnce(async () => {
    // The break must come before `quickRetry.retryDelay`, or `requestReward` would take the claim
    // as already repeated and not send it again.
    await new Promise((resolve) => setTimeout(resolve, 4000))
    throw new Error('lost')
  })
  const heard = claim(3).then(
    () => 'heard',
    () => 'lost',
  )
  await vi.runAllTimersAsync()
  expect(await heard).toBe(end)
  const ids = http.mock.calls.map(([{ query }]) => query.requestId)
  expect([ids.length, new Set(ids).size]).toEqual([requests, 1])
})

test('on a connection that hangs, a reward fails after one request, which repeats itself', async () => {
  http.mockImplementation(async ({ timeout }) => {
    // A claim that fails only after `quickRetry.retryDelay` isn't sent again by `requestReward`:
    // the repeat is left to `http`, which gets the delay as an option.
    await new Promise((resolve) => setTimeout(resolve, timeout))
    throw new Error('timeout')
  })
  await Promise.all([expect(claim(4)).rejects.toThrow('timeout'), vi.runAllTimersAsync()])
  expect(http).toHaveBeenCalledOnce()
  expect(http.mock.lastCall![0].retryDelay).toBeGreaterThan(0)
})

test('a request that always fails is not repeated after the last try', async () => {
  const ask = vi.fn(async () => Promise.reject(new Error('lost')))
  await Promise.all([
    expect(retry(ask, { tries: 3 })).rejects.toThrow('lost'),
    vi.runAllTimersAsync(),
  ])
  expect(ask).toHaveBeenCalledTimes(3)
})

test('a request is not repeated after its account has signed out', async () => {
  storage.set('uid', 'one')
  const ask = vi.fn(async () => Promise.reject(new Error('lost')))
  const answer = expect(retry(ask)).rejects.toThrow('lost')
  await vi.advanceTimersByTimeAsync(100)
  // The account changes during the pause of 1500 ms. `retry` compares it again after the pause and
  // throws the first failure instead of asking for another player.
  storage.set('uid', 'another')
  await Promise.all([answer, vi.runAllTimersAsync()])
  expect(ask).toHaveBeenCalledTimes(1)
})
