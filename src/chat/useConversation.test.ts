/*
 * Checks `useConversation` against a small fake server. `history` holds the server's messages, the
 * mocked `ServeTalkRecords` pages through them, and `push` adds a message there and hands it to
 * the store, so a test that changes `history` alone simulates a lost push. Chats are opened in an
 * effect scope, with fresh fake timers, Pinia and mocks for each test; `inForeground` and
 * `connections` belong to modules and outlast a test.
 */
import { createPinia, setActivePinia } from 'pinia'
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { effectScope } from 'vue'
import { $API } from '@/api'
import { inForeground } from '@/kit/stack'
import type { ChatMessage } from '@/records'
import { connections } from '@/server/webSocket'
import { useDialogue } from '@/store'
import { useConversation } from './useConversation'

vi.mock('@/account/profile', () => ({ ownProfile: () => ({ userBase: { tolvaneId: 5 } }) }))

const partner = 6
const own = (id: number) => ({ id, user_id: 5, receiver_id: partner, talk_type: 1 }) as ChatMessage
const his = (id: number, user_id = partner) =>
  ({ id, user_id, receiver_id: 5, talk_type: 1 }) as ChatMessage
const range = (first: number, last: number) =>
  Array.from({ length: last - first + 1 }, (_, index) => first + index)

/** Messages of the conversation on the server. */
let history: readonly ChatMessage[] = []
const fetchRows = vi.spyOn($API.chat, 'ServeTalkRecords')
const tellRead = vi.spyOn($API.chat, 'clearUnread')
const push = (message: ChatMessage) => {
  history = [...history, message]
  useDialogue().setChatList([message])
}
const settle = () => vi.advanceTimersByTimeAsync(0)
let scope = effectScope()
const open = async (receiver_id = partner) => {
  const talk = scope.run(() => useConversation({ receiver_id, talk_type: 1, name: '' }))!
  await settle()
  return { ...talk, ids: () => talk.rows.value.map(({ id }) => id) }
}

beforeEach(() => {
  scope = effectScope()
  vi.useFakeTimers()
  setActivePinia(createPinia())
  inForeground.value = true
  history = []
  fetchRows.mockReset().mockImplementation(async ({ record_id, receiver_id }) => {
    // With 20 messages, `record_id` 0 returns 20 down to 6 and 6 as the next `record_id`; that one
    // returns 5 down to 1. Ids must be strictly lower, or message 6 would come twice.
    const before = history.filter(({ id }) => !record_id || id < Number(record_id))
    const rows = receiver_id === partner ? before.slice(-15).reverse() : []
    return { code: 200, message: '', data: { rows, record_id: rows.at(-1)?.id ?? 0 } }
  })
  tellRead.mockReset().mockResolvedValue({ code: 200, message: '', data: 'ping' })
  vi.spyOn($API.chat, 'serveGetTalkList').mockResolvedValue({ code: 200, message: '', data: [] })
})
afterEach(() => {
  // Ends the watchers of this test's chats; otherwise they would reload when a later test changes
  // `inForeground` or `connections`.
  scope.stop()
  vi.useRealTimers()
})

it.each([
  ['reloads the chat if the push of a sent message is lost', false, 1],
  ['does not reload the chat if the push arrives before the reply', true, 0],
])('%s', async (_, isPushed, requests) => {
  const talk = await open()
  fetchRows.mockClear()
  // Remembers the newest id before the push. Were it read in `onAccepted`, a push that came first
  // would look like none and cause a needless reload.
  const onAccepted = talk.expectPush()
  if (isPushed) push(own(1))
  else history = [own(1)]
  onAccepted()
  await vi.advanceTimersByTimeAsync(3000)
  expect(fetchRows).toHaveBeenCalledTimes(requests)
  expect(talk.ids()).toEqual([1])
})

it.each([
  ['the connection was lost', () => void (connections.value += 1)],
  ['the phone was locked', () => void (inForeground.value = true)],
])(
  'shows messages that arrived while %s, and only then marks them as read',
  async (why, comeBack) => {
    history = [his(1)]
    const talk = await open()
    tellRead.mockClear()
    if (why.includes('locked')) inForeground.value = false
    history = [his(1), his(2)]
    await settle()
    expect(tellRead).not.toHaveBeenCalled()
    comeBack()
    await settle()
    expect(talk.ids()).toEqual([1, 2])
    expect(tellRead).toHaveBeenCalledTimes(1)
  },
)

it('marks a chat as read again only after a new message or a failed attempt', async () => {
  history = [his(1)]
  await open()
  const reconnect = async () => {
    connections.value += 1
    await settle()
    return tellRead.mock.calls.length
  }
  // Opening made the first call, and message 1 is still the newest, so reconnecting adds none.
  // Message 2 then causes call 2, which fails; call 3 repeats it, and the last reconnection finds
  // nothing to mark.
  expect(await reconnect()).toBe(1)
  history = [his(1), his(2)]
  tellRead.mockRejectedValueOnce(undefined)
  expect([await reconnect(), await reconnect(), await reconnect()]).toEqual([2, 3, 3])
})

it('marks a pushed message as read when the player sees it, and again if that has failed', async () => {
  await open()
  tellRead.mockClear().mockRejectedValueOnce(undefined)
  push(own(1))
  push(his(2, 7))
  expect(tellRead).not.toHaveBeenCalled()
  push(his(3))
  await settle()
  // Hiding the chat repeats the failed attempt, which is the second call. Message 4 arrives while
  // the chat is hidden and adds none.
  inForeground.value = false
  push(his(4))
  expect(tellRead).toHaveBeenCalledTimes(2)
})

// The chat has loaded 6 to 20, then 1 to 5. With 22 messages the newest page is 8 to 22 and
// contains 20, the last one loaded before, so older rows stay. With 40 it is 26 to 40, without 20,
// so it replaces them.
it.each([
  ['keeps older messages that the player has loaded', range(1, 22), range(1, 22)],
  ['leaves no gap if there are more new messages than fit on a page', range(1, 40), range(26, 40)],
  ['removes messages that were deleted on another page', [21], [21]],
  ['removes them even if there are no others', [], []],
])('when it is shown again, a chat %s', async (_, there, shown) => {
  history = range(1, 20).map((id) => his(id))
  const talk = await open()
  await talk.loadOlder()
  expect(talk.ids()).toEqual(range(1, 20))
  const other = await open(7)
  expect([other.ids(), talk.ids()]).toEqual([[], range(1, 20)])
  inForeground.value = false
  history = there.map((id) => his(id))
  // Both changes happen in one tick; the watcher of `isShown` notices them because it is
  // synchronous.
  inForeground.value = true
  await settle()
  expect(talk.ids()).toEqual(shown)
})

it('a reply without a list of messages counts as a failure', async () => {
  history = [his(1)]
  const talk = await open()
  fetchRows.mockResolvedValueOnce({ code: 200, message: '' } as never)
  expect([await talk.reload(), talk.hasFailed.value, talk.ids()]).toEqual([false, true, [1]])
})
