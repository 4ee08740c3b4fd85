import { $API } from '@/api'
import { type Id, ImCode } from '@/records'
import { openTalk, TalkType } from './openTalk'

/**
 * Opens the conversation with a player, unless he who asked has left meanwhile. False when the
 * server refused; rejects without an answer.
 */
export const openChat = async (receiver_id: Id, isOnTop: () => boolean) => {
  const { code, data } = await $API.chat.createChat({ receiver_id, talk_type: TalkType.person })
  if (code !== ImCode.ok || data === 'ping') return false
  if (isOnTop()) await openTalk(data)
  return true
}
