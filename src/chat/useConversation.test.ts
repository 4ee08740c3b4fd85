import { createPinia, setActivePinia } from 'pinia'
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { effectScope } from 'vue'
import { $API } from '@/api'
import type { ChatMessage } from '@/records'
import { useDialogue } from '@/store'
import { useConversation } from './useConversation'

vi.mock('@/kit', async (original) => ({
  ...(await original<object>()),
  onShow: () => {},
  onHide: () => {},
  onUnload: () => {},
}))
vi.mock('@/account/profile', () => ({ ownProfile: () => ({ userBase: { tolvaneId: 5 } }) }))

const partner = 6
const own = (id: number) => ({ id, user_id: 5, receiver_id: partner, talk_type: 1 }) as ChatMessage

beforeEach(() => {
  vi.useFakeTimers()
  setActivePinia(createPinia())
})
afterEach(() => vi.useRealTimers())

it.each([
  ['fetches an own message whose push got lost', false, 1],
  ['asks for nothing when the push came before the answer', true, 0],
])('%s', async (_, isPushed, requests) => {
  const ask = vi.spyOn($API.chat, 'ServeTalkRecords')
  ask
    .mockReset()
    .mockResolvedValue({ code: 200, message: '', data: { rows: [own(1)], record_id: 1 } })
  const talk = effectScope().run(() =>
    useConversation({ receiver_id: partner, talk_type: 1, name: '' }),
  )!
  const isTaken = talk.expectPush()
  if (isPushed) useDialogue().setChatList([own(1)])
  isTaken()
  await vi.advanceTimersByTimeAsync(3000)
  expect(ask).toHaveBeenCalledTimes(requests)
  expect(talk.rows.value).toHaveLength(1)
})
