/*
 * Checks which reply a page shows when requests overlap, fail or belong to different tabs. `load`
 * calls the request function at once, so `answers[0]` belongs to the first `load`, and a test can
 * answer in any order. `settle` then lets `load` process the reply.
 */
import { expect, it } from 'vitest'
import { ref } from 'vue'
import type { ApiReply } from '@/records'
import { usePageContent } from './usePageContent'

const accepted = (text: string) =>
  ({ error: { errno: 200, errmsg: '', usermsg: '' }, text }) as ApiReply<{ text: string }>
const refused = (usermsg: string, errmsg = '') => ({ error: { errno: 500, errmsg, usermsg } })

/** Opens a page. The test replies to its requests by hand, in any order; undefined = lost. */
const open = () => {
  const tab = ref('A')
  const answers: ((reply?: ApiReply<{ text: string }>) => void)[] = []
  const page = usePageContent(
    () => new Promise<ApiReply<{ text: string }> | undefined>((resolve) => answers.push(resolve)),
    () => tab.value,
  )
  const shown = () => page.reply.value?.text ?? page.pageState.value.state
  const settle = () => new Promise((resolve) => setTimeout(resolve))
  return { ...page, tab, answers, shown, settle }
}

// Each row has two answers in order of arrival, as request index and reply; index 0 is the older
// request. In the second row, the newer reply has already been stored as request 2, so the reply
// to request 1 is dropped.
it.each([
  ['the newer request fails', [1, undefined], [0, accepted('old')], 'old'],
  ['the newer reply arrives first', [1, accepted('new')], [0, accepted('old')], 'new'],
  ['the newer request fails last', [0, accepted('old')], [1, undefined], 'old'],
] as const)('an older reply counts unless a newer one has arrived: %s', async (...test) => {
  const [, first, second, result] = test
  const { load, answers, shown, settle } = open()
  void load()
  void load()
  expect(shown()).toBe('loading')
  for (const [request, reply] of [first, second]) {
    answers[request](reply)
    await settle()
  }
  expect(shown()).toBe(result)
})

// `load` picks the tab's content before it waits, so the reply for A is stored under A although B
// is open by then.
it('each tab keeps its own reply, also if that arrives after the player has left the tab', async () => {
  const { load, tab, answers, shown, settle } = open()
  void load()
  tab.value = 'B'
  void load()
  answers[0](accepted('A'))
  answers[1](refused('closed'))
  await settle()
  expect(shown()).toBe('failed')
  tab.value = 'A'
  expect(shown()).toBe('A')
})

// `usermsg` comes before `errmsg`, and a default text is used if both are empty. A lost reply has
// no text at all.
it.each([
  [refused('维护中', 'maintenance'), '维护中'],
  [refused('', 'maintenance'), 'maintenance'],
  [refused(''), '加载失败'],
  [undefined, undefined],
])('the text of a failure is the message of the server, if it sent one', async (reply, text) => {
  const { load, answers, pageState, settle } = open()
  void load()
  answers[0](reply)
  await settle()
  expect(pageState.value).toEqual({ state: 'failed', failure: text })
})
