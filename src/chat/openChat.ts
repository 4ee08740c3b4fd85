import { $API } from '@/api'
import { type Id, ImCode } from '@/records'
import { ChatType, openChatPage } from './openChatPage'

/**
 * Requests the conversation with a player. Resolves with a function that opens it, as `useBusy`
 * expects; undefined if the server refuses. Rejects if no reply arrives.
 */
export const openChat = async (receiver_id: Id, withGifts = false) => {
  const { code, data } = await $API.chat.createChat({ receiver_id, talk_type: ChatType.person })
  if (code === ImCode.ok && data !== 'ping') return () => openChatPage(data, withGifts)
}
