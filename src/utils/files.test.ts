/*
 * Tests how `fetchFile` shares and limits downloads. The fake `files.download` stays pending until
 * a test calls its entry in `answers`, whose length therefore tells how many downloads have
 * started. The lanes outlive a test, so each test must let its downloads end.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { files } from '@/kit'
import { fetchFile } from './files'

vi.mock('@/kit', async (original) => ({
  ...(await original<object>()),
  files: { download: vi.fn() },
}))

const answers: ((status: number) => void)[] = []
const download = vi.mocked(files.download)

beforeEach(() => {
  vi.useFakeTimers()
  answers.length = 0
  download.mockReset()
  download.mockImplementation(
    () => new Promise((resolve) => answers.push((status) => resolve({ status }))),
  )
})
afterEach(() => vi.useRealTimers())

it('lets later callers join the download of a path', async () => {
  // Both paths must resolve to the same target, which identifies a running download; the second
  // URL is never requested.
  const both = [
    fetchFile('https://a/x.png', '_doc/a/x.png'),
    fetchFile('https://b/x.png', '_doc/a//x.png'),
  ]
  await vi.waitFor(() => expect(answers).toHaveLength(1))
  answers[0](200)
  expect(await Promise.all(both)).toEqual([true, true])

  // The first download has ended and left `running`, so this starts a new one.
  const again = fetchFile('https://a/x.png', '_doc/a/x.png')
  await vi.waitFor(() => expect(answers).toHaveLength(2))
  answers[1](404)
  expect(await again).toBe(false)
  expect(await fetchFile('https://a/x.png', '_doc/../x.png')).toBe(false)
})

it('runs a few downloads at a time, and a silent one does not hold up the others', async () => {
  const all = Array.from({ length: 8 }, (_, i) => fetchFile(`https://a/${i}`, `_doc/a/${i}`))
  await vi.advanceTimersByTimeAsync(0)
  expect(answers).toHaveLength(6)
  // The six silent downloads give up now and free their lanes. The last two start only then, with
  // their full patience ahead.
  await vi.advanceTimersByTimeAsync(100_000)
  expect(answers).toHaveLength(8)
  answers.slice(6).forEach((answer) => answer(200))
  expect(await Promise.all(all)).toEqual([...Array(6).fill(false), true, true])
})
