/*
 * Checks when `http` repeats a request and which attempt decides its result. `fetch` is mocked and
 * the timers are fake, so each test sets the outcome of each attempt and moves the clock itself.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { http } from './http'

const fetchMock = vi.fn()
const never = () => new Promise(() => {})
const succeed = async () => new Response('{"coinNum":5}')

beforeEach(() => {
  vi.useFakeTimers()
  vi.stubGlobal('fetch', fetchMock)
  // `mockReset` also drops one-time outcomes that a test has left unused.
  fetchMock.mockReset().mockImplementation(succeed)
})
afterEach(() => {
  vi.useRealTimers()
  vi.unstubAllGlobals()
})

it('a request without a reply is sent once more, and the first attempt is cancelled', async () => {
  fetchMock.mockImplementationOnce(never)
  const reply = http({
    url: 'https://a/x',
    query: { requestId: 7 },
    retryDelay: 5000,
    timeout: 10_000,
  })
  await vi.advanceTimersByTimeAsync(5000)
  await expect(reply).resolves.toMatchObject({ status: 200, body: { coinNum: 5 } })
  // `never` ignores the signal, so the cancelling shows only in `signal.aborted`.
  const [[url, { signal }], second] = fetchMock.mock.calls
  expect([second[0], signal.aborted]).toEqual([url, true])
})

it.each([
  ['a quick reply', succeed, 1],
  ['a lost connection', () => Promise.reject(new TypeError()), 1],
  ['the timeout, without any reply', never, 2],
])('a request ends only once, after %s', async (_, outcome, requests) => {
  fetchMock.mockImplementation(outcome)
  const onEnd = vi.fn()
  http({ url: 'https://a/x', retryDelay: 5000, timeout: 10_000 }).then(onEnd, onEnd)
  // Goes well past the retry at 5 s and the timeout at 10 s, so that a late extra request would be
  // counted.
  await vi.advanceTimersByTimeAsync(60_000)
  expect(onEnd).toHaveBeenCalledTimes(1)
  expect(fetchMock).toHaveBeenCalledTimes(requests)
})

const afterDelay = <T>(ms: number, outcome: () => Promise<T>) =>
  new Promise((resolve) => setTimeout(resolve, ms)).then(outcome)

it.each([
  ['loses its connection', () => Promise.reject(new TypeError())],
  ['gets an error from the server', async () => new Response('', { status: 503 })],
])('the first attempt can still succeed if the second one %s', async (_, second) => {
  // The second attempt starts at 5 s and fails at once. The first is still pending then, so `http`
  // waits for its reply at 7 s.
  fetchMock.mockImplementationOnce(() => afterDelay(7000, succeed)).mockImplementationOnce(second)
  const asked = http({ url: 'https://a/x', retryDelay: 5000, timeout: 10_000 })
  await vi.advanceTimersByTimeAsync(7000)
  await expect(asked).resolves.toMatchObject({ status: 200, body: { coinNum: 5 } })
})

// Moving the system time fires no timers. The retry timer then runs with the clock at 65 s, past
// the limit of 5 + 2 s.
it.each([
  ['the phone was asleep', () => vi.setSystemTime(Date.now() + 60_000), () => true],
  ['the caller no longer wants it', () => {}, () => false],
])('a request is not sent again if %s', async (_, prepare, mayRepeat) => {
  fetchMock.mockImplementation(never)
  // The timeout rejects this promise at 10 s; without `catch`, that would be an unhandled
  // rejection.
  http({ url: 'https://a/x', retryDelay: 5000, mayRepeat, timeout: 10_000 }).catch(() => {})
  prepare()
  await vi.advanceTimersByTimeAsync(10_000)
  expect(fetchMock).toHaveBeenCalledOnce()
})
