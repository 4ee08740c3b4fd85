/*
 * Checks how the chat list copes with replies in the wrong order and with many reloads at once.
 * The request counters in chatList.ts live on between the cases.
 */
import { createPinia, setActivePinia } from 'pinia'
import { expect, test, vi } from 'vitest'
import { $API } from '@/api'
import { useDialogue } from '@/store'
import { getChatList, markRead, refreshChatList } from './chatList'

const answer = (name: string) => ({ code: 200, message: '', data: [{ name, unread_num: 0 }] })

test.each([
  ['the newer request fails', undefined, 'old'],
  ['the newer reply arrives first', answer('new'), 'new'],
])('an older reply is shown unless a newer one already is: %s', async (_, newer, shown) => {
  setActivePinia(createPinia())
  let answerOld: (reply: object) => void = () => {}
  const list = vi.spyOn($API.chat, 'serveGetTalkList')
  list.mockReturnValueOnce(new Promise((resolve) => (answerOld = resolve as typeof answerOld)))
  const old = getChatList()
  if (newer) list.mockResolvedValueOnce(newer as never)
  else list.mockRejectedValueOnce({})
  await getChatList()
  // In the first case, request 1 exceeds `shownRequest`, still 0, and is shown. In the second,
  // request 4 has been shown, so the reply to 3 is dropped.
  answerOld(answer('old'))
  await old
  expect(useDialogue().records).toMatchObject([{ name: shown }])
})

test('a series of messages does not reload the list each time, even while the player reads them', async () => {
  vi.useFakeTimers()
  const list = vi.spyOn($API.chat, 'serveGetTalkList').mockReset()
  list.mockResolvedValue(answer('') as never)
  vi.spyOn($API.chat, 'clearUnread').mockResolvedValue({ code: 200, message: '', data: 'ping' })
  for (let message = 0; message < 5; message++) {
    refreshChatList()
    await markRead({ receiver_id: 6, talk_type: 1 })
  }
  expect(list).toHaveBeenCalledTimes(1)
  // Ten refreshes, as `markRead` asks for one too, cause one load at once and one after 2000 ms.
  // At 4000 ms none is due, so the series ends.
  await vi.advanceTimersByTimeAsync(9000)
  expect(list).toHaveBeenCalledTimes(2)
  vi.useRealTimers()
})
