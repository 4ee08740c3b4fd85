import { $API } from '@/api'
import { type Id, ImCode } from '@/records'
import { openTalk, TalkType } from './openTalk'

/**
 * A step for `useBusy`: asks for the conversation with a player and gives what opens it, with the gift
 * panel if wanted. Nothing when the server refused; rejects without an answer.
 */
export const openChat = async (receiver_id: Id, withGifts = false) => {
  const { code, data } = await $API.chat.createChat({ receiver_id, talk_type: TalkType.person })
  if (code === ImCode.ok && data !== 'ping') return () => openTalk(data, withGifts)
}
