/*
 * Runs `noteDevice` on fake timers with the API and storage mocked, and counts the reports sent
 * through failures, success and a later start.
 */
import { expect, test, vi } from 'vitest'
import { noteDevice } from './firstOpen'

const { submit, stored } = vi.hoisted(() => ({
  submit: vi.fn(),
  stored: new Map<string, unknown>(),
}))

vi.mock('@/api', () => ({ $API: { statistics: { submit } } }))
vi.mock('@/kit', () => ({
  pushClientId: () => 'phone',
  storage: {
    get: (key: string) => stored.get(key) ?? '',
    set: (key: string, value: unknown) => stored.set(key, value),
  },
}))

test('the first start of the app is reported until that succeeds, and never again', async () => {
  vi.useFakeTimers()
  submit
    .mockRejectedValueOnce(new Error('no network'))
    .mockResolvedValueOnce(undefined)
    .mockResolvedValue({ error: { errno: 200 } })
  noteDevice()
  noteDevice()
  // An attempt takes 1000 ms for the id plus 3500 ms, so reports go out at 4500, 9000 and 13500
  // ms: rejected, empty, accepted.
  await vi.advanceTimersByTimeAsync(3 * 4500)
  expect(submit).toHaveBeenCalledTimes(3)
  expect(stored.get('firstCidTime')).toBeGreaterThan(0)
  noteDevice()
  await vi.advanceTimersByTimeAsync(10_000)
  expect(submit).toHaveBeenCalledTimes(3)
  vi.useRealTimers()
})
