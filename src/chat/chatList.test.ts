import { createPinia, setActivePinia } from 'pinia'
import { expect, test, vi } from 'vitest'
import { $API } from '@/api'
import { useDialogue } from '@/store'
import { getChatList } from './chatList'

const answer = (name: string) => ({ code: 200, message: '', data: [{ name, unread_num: 0 }] })

test.each([
  ['the newer request fails', undefined, 'old'],
  ['the newer answer came first', answer('new'), 'new'],
])('an older answer counts as long as nothing newer shows: %s', async (_, newer, shown) => {
  setActivePinia(createPinia())
  let answerOld: (reply: object) => void = () => {}
  const list = vi.spyOn($API.chat, 'serveGetTalkList')
  list.mockReturnValueOnce(new Promise((resolve) => (answerOld = resolve as typeof answerOld)))
  const old = getChatList()
  if (newer) list.mockResolvedValueOnce(newer as never)
  else list.mockRejectedValueOnce({})
  await getChatList()
  answerOld(answer('old'))
  await old
  expect(useDialogue().records).toMatchObject([{ name: shown }])
})
