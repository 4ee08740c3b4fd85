/*
 * Runs `importOrReload` through its outcomes in one sequence: server unreachable, a retry that
 * succeeds, a reload, and a refusal to reload twice. The order matters, because the reload leaves
 * a key in `sessionStorage` that the last step relies on.
 */
import { afterEach, expect, test, vi } from 'vitest'
import { importOrReload } from './lazy'

afterEach(() => vi.restoreAllMocks())

const failOnce = () => {
  let tries = 0
  return async () => (tries++ ? 'code' : Promise.reject(new Error('lost')))
}

test('if code fails to load twice though the server replies, the app reloads, but only once', async () => {
  const reload = vi.spyOn(location, 'reload').mockReturnValue()
  const fail = () => Promise.reject(new Error('lost'))
  const load = (load: () => Promise<unknown>) => importOrReload(load, () => '/pages/a?id=1')

  vi.spyOn(globalThis, 'fetch').mockRejectedValueOnce(new Error('offline'))
  await expect(load(fail)).rejects.toThrow('lost')
  expect(reload).not.toHaveBeenCalled()

  vi.mocked(fetch).mockImplementation(async () => new Response())
  expect(await load(failOnce())).toBe('code')
  expect(reload).not.toHaveBeenCalled()

  // Not awaited: once the app reloads, this promise never settles.
  void load(fail)
  await vi.waitFor(() => expect(reload).toHaveBeenCalledOnce())
  expect(history.state.url).toBe('/pages/a?id=1')
  await expect(load(fail)).rejects.toThrow('lost')
})
