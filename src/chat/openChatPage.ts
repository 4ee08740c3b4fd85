import { navigateTo, storage, withQuery } from '@/kit'
import type { TalkItem } from '@/records'

export const ChatType = { person: 1, group: 2 } as const

/** Data about a conversation that the address of its page contains. */
export type ChatAddress = Pick<TalkItem, 'receiver_id' | 'talk_type' | 'name'>

/** Opens the page of a conversation; `withGifts` also opens the gift panel. */
export const openChatPage = ({ receiver_id, talk_type, name }: ChatAddress, withGifts = false) => {
  storage.set('chatId', receiver_id)
  return navigateTo(
    withQuery('/pages/affair/chatDetail/chatDetail', {
      userInfo: JSON.stringify({ receiver_id, talk_type, name }),
      ...(withGifts && { type: 1 }),
    }),
  )
}

/** Returns the conversation in the address of a chat page; undefined if there is no valid one. */
export const chatOfAddress = (text = ''): ChatAddress | undefined => {
  try {
    const { receiver_id, talk_type, name } = JSON.parse(text)
    if (!/^\d+$/.test(`${receiver_id}`)) return
    return {
      receiver_id: Number(receiver_id),
      talk_type: Number(talk_type) === ChatType.group ? ChatType.group : ChatType.person,
      name: `${name ?? ''}`,
    }
  } catch {
    return undefined
  }
}
