import { $API } from '@/api'
import { setTabBadge, setTabRedDot, storage } from '@/kit'
import { ImCode, type TalkItem } from '@/records'
import { useDialogue } from '@/store'

const chatTab = 2

/** Keeps the private conversations and shows on the chat tab how many messages are unread. */
export const keepTalks = (talks: readonly TalkItem[]) => {
  const unread = talks.reduce((sum, talk) => sum + Number(talk.unread_num), 0)
  setTabRedDot(chatTab, unread > 0)
  setTabBadge(chatTab, unread > 0 ? `${unread}` : '')
  useDialogue().UPDATE_DIALOGUE(talks)
}

/** Number of the newest request: the counts in an older answer may be read by now. */
let latest = 0

/** Fetches the private conversations; false when they did not come. */
export const getChatList = async () => {
  const uId = storage.get('uid')
  const request = ++latest
  try {
    const { code, data } = await $API.chat.serveGetTalkList({ uId })
    if (code !== ImCode.ok || !Array.isArray(data)) return false
    if (request === latest && storage.get('uid') === uId) keepTalks(data)
    return true
  } catch (error) {
    console.warn('the conversations could not be fetched', error)
    return false
  }
}

/** Clears the count of a conversation that the player reads. */
export const markRead = async (talk: Pick<TalkItem, 'receiver_id' | 'talk_type'>) => {
  const { receiver_id, talk_type } = talk
  const reply = await $API.chat.clearUnread({ receiver_id, talk_type }).catch(() => undefined)
  if (reply?.code === ImCode.ok) await getChatList()
}
