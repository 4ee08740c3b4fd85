/*
 * Tests the queue of `fetchFile` with a fake `files.download` that stays open until the test calls
 * its entry in `answers`, which are in order of starting. `resolvePath` stays real, and fake
 * timers make the 100 s timeout pass at once.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { files } from '.'
import { fetchFile } from './fetchFile'

vi.mock('.', async (original) => ({
  ...(await original<object>()),
  files: { download: vi.fn() },
}))

const answers: ((status: number) => void)[] = []
const download = vi.mocked(files.download)
/** Each test starts a day after the previous one: then earlier downloads don't count as recent. */
let day = 0

beforeEach(() => {
  vi.useFakeTimers({ now: ++day * 86_400_000 })
  answers.length = 0
  download.mockReset()
  download.mockImplementation(
    () => new Promise((resolve) => answers.push((status) => resolve({ status }))),
  )
})
afterEach(() => vi.useRealTimers())

it('calls for the same path share one download', async () => {
  // The paths differ only by an empty part, which `resolvePath` drops, so the second call joins
  // the first and its URL isn't requested.
  const both = [
    fetchFile('https://a/x.png', '_doc/a/x.png'),
    fetchFile('https://b/x.png', '_doc/a//x.png'),
  ]
  await vi.waitFor(() => expect(answers).toHaveLength(1))
  answers[0](200)
  expect(await Promise.all(both)).toEqual([true, true])

  // A finished download has left `running`, so the same path is downloaded anew.
  const again = fetchFile('https://a/x.png', '_doc/a/x.png')
  await vi.waitFor(() => expect(answers).toHaveLength(2))
  answers[1](404)
  expect(await again).toBe(false)
  expect(await fetchFile('https://a/x.png', '_doc/../x.png')).toBe(false)
})

const fetchMany = async () => {
  const all = Array.from({ length: 6 }, (_, i) => fetchFile(`https://a/${i}`, `_doc/a/${i}`))
  await vi.advanceTimersByTimeAsync(0)
  expect(answers).toHaveLength(4)
  return Promise.all(all)
}

it('if no data arrive at all, waiting downloads fail, too', async () => {
  const all = fetchMany()
  // At 100 s the first timeout also empties the queue, so the two waiting downloads fail without
  // having started.
  await vi.advanceTimersByTimeAsync(200_000)
  expect(await all).toEqual(Array(6).fill(false))
  expect(answers).toHaveLength(4)
})

it('only four downloads run at a time, and those without data make room for others', async () => {
  const all = fetchMany()
  // The 404 at 90 s counts as data and frees a slot for the fifth download. At 100 s the other
  // three time out, but the last data are only 10 s old, so the queue is kept and the sixth
  // starts.
  await vi.advanceTimersByTimeAsync(90_000)
  answers[0](404)
  await vi.advanceTimersByTimeAsync(10_000)
  expect(answers).toHaveLength(6)
  answers.slice(4).forEach((answer) => answer(200))
  expect(await all).toEqual([...Array(4).fill(false), true, true])
})
