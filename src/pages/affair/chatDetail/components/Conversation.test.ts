/*
 * Counts the calls of `scrollTo` after each reload of a conversation, to tell a new message of the
 * player from one that was already there.
 */
import { expect, it, vi } from 'vitest'
import { $API } from '@/api'
import { storage } from '@/kit'
import type { ChatMessage } from '@/records'
import { connections } from '@/server/webSocket'
import { mountPage } from '../../../../../tests/mountPage'
import Conversation from './Conversation.vue'

it("scrolls to the player's new message, but not when that message is only reloaded", async () => {
  const own = (id: number) => ({ id, user_id: 5, receiver_id: 6, talk_type: 1 }) as ChatMessage
  const scrollTo = vi.spyOn(HTMLElement.prototype, 'scrollTo')
  const read = vi.spyOn($API.chat, 'ServeTalkRecords')
  const come = async (...rows: ChatMessage[]) => {
    read.mockResolvedValue({ code: 200, message: '', data: { rows, record_id: 0 } })
    scrollTo.mockClear()
    // A change of this counter makes the conversation read its records again, so the reply must be
    // set before it.
    connections.value += 1
    await new Promise((resolve) => setTimeout(resolve))
    return scrollTo.mock.calls.length
  }
  // The same id as `user_id` in `own`, so the messages count as the player's.
  storage.set('userInfo', { userBase: { tolvaneId: 5 } } as never)
  const chat = { receiver_id: 6, talk_type: 1, name: '' }
  mountPage(Conversation, { chat, withGifts: false })
  expect([await come(own(1)), await come(own(1)), await come(own(1), own(2))]).toEqual([1, 0, 1])
})
