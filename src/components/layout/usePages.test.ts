/*
 * Checks a list that loads page by page: merging of rows, retries after failures, and reloads of
 * the first, the last or all pages. `open` records each request in the order of sending, so a test
 * can answer `requests[n]` late, out of order or not at all. `settle` must follow an answer before
 * the list is examined.
 */
import { effectScope } from 'vue'
import { expect, it } from 'vitest'
import { type Page, usePages } from './usePages'

interface Row {
  readonly id: number
  readonly text?: string
}

const ids = (...list: number[]): Row[] => list.map((id) => ({ id }))

/** Opens a list. The test replies to each request, or rejects it, by hand. */
const open = () => {
  // `reply()` without a page stands for a lost reply, which the list must treat like a rejection.
  const requests: { page: number; reply: (page?: Page<Row>) => void; reject: () => void }[] = []
  // The scope owns the list's reactive effects, as there is no component here to do so.
  const list = effectScope().run(() =>
    usePages<Row>({
      idOf: ({ id }) => id,
      load: (page) =>
        new Promise((reply, reject) => requests.push({ page, reply, reject: () => reject({}) })),
    }),
  )!
  const settle = () => new Promise((resolve) => setTimeout(resolve))
  return { list, requests, settle, shown: () => list.rows.value.map(({ id }) => id) }
}

// The second `loadMore` sends nothing because page 1 is still loading, and the last one because
// page 2 was the last page. Row 2 is on both pages: the newer version takes the old one's place.
it('loads one page at a time, and merges rows with the same id', async () => {
  const { list, requests, settle, shown } = open()
  void list.loadMore()
  void list.loadMore()
  requests[0].reply({ rows: ids(1, 2), isLast: false })
  await settle()
  void list.loadMore()
  requests[1].reply({ rows: [{ id: 2, text: 'new' }, { id: 3 }], isLast: true })
  await settle()
  void list.loadMore()
  expect(requests.map(({ page }) => page)).toEqual([1, 2])
  expect(list.rows.value).toEqual([{ id: 1 }, { id: 2, text: 'new' }, { id: 3 }])

  void list.reloadLast()
  expect(requests[2].page).toBe(2)
  requests[2].reply({ rows: ids(3, 4), isLast: true })
  await settle()
  expect(shown()).toEqual([1, 2, 3, 4])
})

it('keeps the rows after a failure, and requests the same page again', async () => {
  const { list, requests, settle, shown } = open()
  void list.loadMore()
  requests[0].reply({ rows: ids(1), isLast: false })
  await settle()
  // These are functions because `requests[1]` and `requests[2]` don't exist until `loadMore` has
  // run.
  for (const fail of [() => requests[1].reply(), () => requests[2].reject()]) {
    void list.loadMore()
    fail()
    await settle()
    expect(list.hasFailed.value).toBe(true)
  }
  void list.loadMore()
  expect(requests.map(({ page }) => page)).toEqual([1, 2, 2, 2])
  expect(shown()).toEqual([1])
})

// `idOf` throws on null. That must count as a failure and end the loading state, or the list could
// never load again. The `isLast` of that reply must not count either.
it('can request a page again if it contained a row that is null', async () => {
  const { list, requests, settle, shown } = open()
  void list.loadMore()
  requests[0].reply({ rows: [null as never], isLast: true })
  await settle()
  expect([list.hasFailed.value, list.isLoading.value]).toEqual([true, false])
  void list.loadMore()
  requests[1].reply({ rows: ids(1), isLast: true })
  await settle()
  expect(shown()).toEqual([1])
})

// The failed reload must undo `isLast`, or `loadMore` would send nothing. Row 2 then replaces row
// 1 instead of joining it.
it('after a failed reload of a complete list, the first page can be requested again', async () => {
  const { list, requests, settle, shown } = open()
  void list.loadMore()
  requests[0].reply({ rows: ids(1), isLast: true })
  await settle()
  void list.reload()
  requests[1].reject()
  await settle()
  expect(list.isLast.value).toBe(false)
  void list.loadMore()
  requests[2].reply({ rows: ids(2), isLast: true })
  await settle()
  expect([requests[2].page, shown(), list.isLast.value]).toEqual([1, [2], true])
})

it('drops replies to requests from before a reload or before the list was cleared', async () => {
  const { list, requests, settle, shown } = open()
  void list.loadMore()
  void list.reload()
  requests[1].reply({ rows: ids(5), isLast: false })
  await settle()
  requests[0].reply({ rows: ids(1), isLast: true })
  await settle()
  expect(shown()).toEqual([5])
  expect(list.isLast.value).toBe(false)

  // This request is under way when the list is cleared, so row 6 must not appear and the page
  // number stays 0.
  void list.loadMore()
  list.clear()
  requests[2].reply({ rows: ids(6), isLast: false })
  await settle()
  expect(shown()).toEqual([])
  expect(list.page.value).toBe(0)
})

it('reloads all pages at once, and keeps the old rows if one page fails', async () => {
  const { list, requests, settle, shown } = open()
  void list.reloadAll()
  requests[0].reply({ rows: ids(1, 2), isLast: false })
  await settle()
  void list.loadMore()
  requests[1].reply({ rows: ids(3), isLast: true })
  await settle()

  // Two pages are loaded, so two requests go out together. Row 9 has arrived, but it isn't shown
  // because the other page failed.
  void list.reloadAll()
  requests[2].reply({ rows: ids(9), isLast: false })
  requests[3].reject()
  await settle()
  expect([shown(), list.hasFailed.value]).toEqual([[1, 2, 3], false])

  void list.reloadAll()
  // Page 2 is answered before page 1, yet the rows end up in page order. `isLast` comes from the
  // new replies, so it turns from true to false.
  requests[5].reply({ rows: ids(3, 4), isLast: false })
  requests[4].reply({ rows: [{ id: 1, text: 'new' }, { id: 2 }], isLast: false })
  await settle()
  expect(list.rows.value).toEqual([{ id: 1, text: 'new' }, ...ids(2, 3, 4)])
  expect(list.isLast.value).toBe(false)
})
