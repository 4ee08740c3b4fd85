import { effectScope } from 'vue'
import { expect, it } from 'vitest'
import { type Page, usePages } from './usePages'

interface Row {
  readonly id: number
  readonly text?: string
}

const ids = (...list: number[]): Row[] => list.map((id) => ({ id }))

/** A list whose pages are answered by hand. */
const open = () => {
  const asked: { page: number; answer: (page?: Page<Row>) => void; lose: () => void }[] = []
  const list = effectScope().run(() =>
    usePages<Row>({
      idOf: ({ id }) => id,
      load: (page) =>
        new Promise((answer, lose) => asked.push({ page, answer, lose: () => lose({}) })),
    }),
  )!
  const settle = () => new Promise((resolve) => setTimeout(resolve))
  return { list, asked, settle, shown: () => list.rows.value.map(({ id }) => id) }
}

it('asks for one page at a time and joins later pages by id', async () => {
  const { list, asked, settle, shown } = open()
  void list.more()
  void list.more()
  asked[0].answer({ rows: ids(1, 2), isLast: false })
  await settle()
  void list.more()
  asked[1].answer({ rows: [{ id: 2, text: 'new' }, { id: 3 }], isLast: true })
  await settle()
  void list.more()
  expect(asked.map(({ page }) => page)).toEqual([1, 2])
  expect(list.rows.value).toEqual([{ id: 1 }, { id: 2, text: 'new' }, { id: 3 }])

  void list.refresh()
  expect(asked[2].page).toBe(2)
  asked[2].answer({ rows: ids(3, 4), isLast: true })
  await settle()
  expect(shown()).toEqual([1, 2, 3, 4])
})

it('keeps the rows after a failure and asks for the same page again', async () => {
  const { list, asked, settle, shown } = open()
  void list.more()
  asked[0].answer({ rows: ids(1), isLast: false })
  await settle()
  for (const fail of [() => asked[1].answer(), () => asked[2].lose()]) {
    void list.more()
    fail()
    await settle()
    expect(list.hasFailed.value).toBe(true)
  }
  void list.more()
  expect(asked.map(({ page }) => page)).toEqual([1, 2, 2, 2])
  expect(shown()).toEqual([1])
})

it('can ask again after a page with a row that is none', async () => {
  const { list, asked, settle, shown } = open()
  void list.more()
  asked[0].answer({ rows: [null as never], isLast: true })
  await settle()
  expect([list.hasFailed.value, list.isLoading.value]).toEqual([true, false])
  void list.more()
  asked[1].answer({ rows: ids(1), isLast: true })
  await settle()
  expect(shown()).toEqual([1])
})

it('asks again for a lost beginning of a list that was complete', async () => {
  const { list, asked, settle, shown } = open()
  void list.more()
  asked[0].answer({ rows: ids(1), isLast: true })
  await settle()
  void list.reload()
  asked[1].lose()
  await settle()
  expect(list.isLast.value).toBe(false)
  void list.more()
  asked[2].answer({ rows: ids(2), isLast: true })
  await settle()
  expect([asked[2].page, shown(), list.isLast.value]).toEqual([1, [2], true])
})

it('drops what comes after a reload or after the list was left', async () => {
  const { list, asked, settle, shown } = open()
  void list.more()
  void list.reload()
  asked[1].answer({ rows: ids(5), isLast: false })
  await settle()
  asked[0].answer({ rows: ids(1), isLast: true })
  await settle()
  expect(shown()).toEqual([5])
  expect(list.isLast.value).toBe(false)

  void list.more()
  list.clear()
  asked[2].answer({ rows: ids(6), isLast: false })
  await settle()
  expect(shown()).toEqual([])
  expect(list.page.value).toBe(0)
})

it('renews all pages at once, or keeps them as they are', async () => {
  const { list, asked, settle, shown } = open()
  void list.renew()
  asked[0].answer({ rows: ids(1, 2), isLast: false })
  await settle()
  void list.more()
  asked[1].answer({ rows: ids(3), isLast: true })
  await settle()

  void list.renew()
  asked[2].answer({ rows: ids(9), isLast: false })
  asked[3].lose()
  await settle()
  expect([shown(), list.hasFailed.value]).toEqual([[1, 2, 3], false])

  void list.renew()
  asked[5].answer({ rows: ids(3, 4), isLast: false })
  asked[4].answer({ rows: [{ id: 1, text: 'new' }, { id: 2 }], isLast: false })
  await settle()
  expect(list.rows.value).toEqual([{ id: 1, text: 'new' }, ...ids(2, 3, 4)])
  expect(list.isLast.value).toBe(false)
})
