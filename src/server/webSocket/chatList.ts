/*
 * Fetches the private conversations of the signed-in player, stores them and shows their unread
 * messages on the chat tab.
 */
import { $API } from '@/api'
import { setTabBadge, setTabRedDot, storage } from '@/kit'
import { ImCode, type TalkItem } from '@/records'
import { useDialogue } from '@/store'

const chatTab = 2

/** Keeps the private conversations and shows on the chat tab how many messages are unread. */
export const keepTalks = (talks: readonly TalkItem[]) => {
  // `Number` keeps counts that arrive as text from being joined: 0 + '2' would give '02'.
  const unread = talks.reduce((sum, talk) => sum + Number(talk.unread_num), 0)
  setTabRedDot(chatTab, unread > 0)
  setTabBadge(chatTab, unread > 0 ? `${unread}` : '')
  useDialogue().UPDATE_DIALOGUE(talks)
}

export const getChatList = async () => {
  const uId = storage.get('uid')
  try {
    const { code, data } = await $API.chat.serveGetTalkList({ uId })
    // If the account changed during the request, the reply belongs to the earlier player and is
    // dropped.
    if (code !== ImCode.ok || !Array.isArray(data) || storage.get('uid') !== uId) return
    keepTalks(data)
  } catch (error) {
    console.warn('the conversations could not be fetched', error)
  }
}
