/*
 * Checks the functions that turn a missing reply into a toast, with `http` and `toast` mocked and
 * the rest of the kit kept. A change whose id comes back marks the server in `storage`, and a read
 * that follows must leave that mark alone.
 */
import { expect, test, vi } from 'vitest'
import { storage } from '@/kit'
import { recognisesRepeats } from './repeats'
import type { Params } from './request'
import { changeOrToast, fetchOrToast } from './requestOrToast'

const kit = vi.hoisted(() => ({ http: vi.fn(), toast: vi.fn() }))
vi.mock('@/kit', async (original) => ({ ...(await original<object>()), ...kit }))

test('requests that only read data cannot switch off retries of changes', async () => {
  storage.set('uid', 'player')
  // This server returns the id of changes only.
  kit.http.mockImplementation(async ({ url, query }: { url: string; query: Params }) => ({
    status: 200,
    body: {
      error: { errno: 200 },
      ...(url.includes('u/update') && { requestId: query.requestId }),
    },
  }))
  await changeOrToast('u/update', { nickName: 'rose' })
  await fetchOrToast('u/gradelist')
  expect(recognisesRepeats('api')).toBe(true)
  expect(kit.http.mock.lastCall![0].query).toMatchObject({ uId: 'player' })
})

test('a missing reply shows a toast and returns undefined', async () => {
  kit.http.mockRejectedValue(new Error('lost'))
  // The toast count is not reset between the two functions: 1 after the first, 2 after the second.
  for (const [count, send] of [fetchOrToast, changeOrToast].entries()) {
    expect(await send('u/update')).toBeUndefined()
    expect(kit.toast).toHaveBeenCalledTimes(count + 1)
  }
})
