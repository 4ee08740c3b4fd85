/*
 * Checks the request functions of both servers against a mocked `http`. The mock moves a fake
 * clock forward before it answers; the measured time, the status and the body then decide whether
 * a call resolves. What is known about repeated changes stays in `storage` between tests, so the
 * last test needs the earlier ones to return no request id.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { recognisesRepeats } from './repeats'
import { type Params, requestChange, requestMove, request } from './request'
import { requestIM } from './request-IM'

const http = vi.hoisted(() => vi.fn())
const hideLoading = vi.hoisted(() => vi.fn())
vi.mock('@/kit', async (original) => ({ ...(await original<object>()), http, hideLoading }))

const answerAfter = (ms: number, status: number, body: unknown) =>
  http.mockImplementation(async () => {
    // Moving the clock inside the mock lets `request`, which compares `Date.now()` before and
    // after, see a reply that took `ms` without real waiting.
    await vi.advanceTimersByTimeAsync(ms)
    return { status, body, headers: {} }
  })

beforeEach(() => void vi.useFakeTimers())
afterEach(() => {
  vi.useRealTimers()
  // Recorded calls must go: one test reads `http.mock.calls` from the start, and another expects
  // no call of `hideLoading`.
  vi.clearAllMocks()
})

const ok = { error: { errno: '200', errmsg: 'SUCC', usermsg: '' }, coinNum: 5 }

// The limit itself is too late: 9999 < 10,000 passes, 10,000 does not. A rejection carries the
// whole answer, hence its `status`.
test.each([
  ['in time', 9999, 200, ok, true],
  ['too late, although the server did the work', 10_000, 200, ok, false],
  ['a server error', 5, 500, ok, false],
  ['a page instead of a reply', 5, 200, '<html>', false],
  ['no result', 5, 200, { coinNum: 5 }, false],
])(
  'accepts only valid replies in time from the game server: %s',
  async (_, ms, status, body, accepted) => {
    answerAfter(ms, status, body)
    const reply = request('u/wallet')
    if (accepted) await expect(reply).resolves.toMatchObject({ error: { errno: 200 }, coinNum: 5 })
    else await expect(reply).rejects.toMatchObject({ status })
    expect(hideLoading).toHaveBeenCalled()
  },
)

// 3000 ms lies between the limits: below 10,000 for pages and changes, above 2500 for moves.
test('on a slow connection, pages load and changes succeed, but moves fail soon', async () => {
  answerAfter(3000, 200, ok)
  await expect(request('mall/shoplist')).resolves.toMatchObject({ coinNum: 5 })
  await expect(requestChange('sys/login')).resolves.toMatchObject({ coinNum: 5 })
  await expect(requestMove('g/produce')).rejects.toBeDefined()
})

test('each change has its own id, by which a server recognises a repeated one', async () => {
  answerAfter(5, 200, ok)
  for (let purchases = 0; purchases < 2; purchases++)
    await requestChange('mall/buy', { goods_id: 1 })
  const [first, second] = http.mock.calls.map(([{ query }]) => query)
  expect(first).toMatchObject({ goods_id: 1, requestId: expect.stringMatching(/\d/) })
  expect(second.requestId).not.toBe(first.requestId)
})

test('the messaging server may reply late, and a reply does not hide the loading indicator', async () => {
  answerAfter(10_000, 200, { code: 200, message: 'success', data: 'ping' })
  await expect(requestIM('api/v1/talk/list')).resolves.toMatchObject({ code: 200 })
  expect(http.mock.lastCall?.[0].timeout).toBeGreaterThan(10_000)
  expect(hideLoading).not.toHaveBeenCalled()

  http.mockRejectedValue({ errMsg: 'no network' })
  await expect(requestIM('api/v1/talk/list')).rejects.toEqual({ errMsg: 'no network' })
  expect(hideLoading).toHaveBeenCalled()
})

test('each reply to a change shows whether that server carries out repeated ones only once', async () => {
  const sends = (returnsName: boolean) =>
    http.mockImplementation(async ({ query, form }: { query?: Params; form?: Params }) => {
      // The id travels in `form` with a POST and in `query` with a GET.
      const { requestId } = { ...query, ...form }
      return { status: 200, body: { ...ok, code: 200, ...(returnsName && { requestId }) } }
    })
  const known = () => [recognisesRepeats('api'), recognisesRepeats('im')]
  sends(true)
  await requestIM('api/v1/talk/create', {}, 'POST')
  expect(known()).toEqual([false, true])
  await requestChange('mall/buy')
  expect(known()).toEqual([true, true])
  // A request that only reads has no id, so `noteReply` returns early and the stored `true` stays.
  // The next change, answered without its id, sets it to false.
  sends(false)
  await request('u/wallet')
  expect(known()).toEqual([true, true])
  await requestChange('mall/buy')
  expect(known()).toEqual([false, true])
})
