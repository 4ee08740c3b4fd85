import { $API } from '@/api'
import { setTabBadge, setTabRedDot } from '@/kit'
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

/** Numbers of the newest request and of the one whose answer shows: an older one is out of date. */
let lastRequest = 0
let shownRequest = 0

/** Fetches the private conversations; false when they did not come. */
export const getChatList = async () => {
  const request = ++lastRequest
  try {
    const { code, data } = await $API.chat.serveGetTalkList()
    if (code !== ImCode.ok || !Array.isArray(data)) return false
    if (request > shownRequest) {
      shownRequest = request
      keepTalks(data)
    }
    return true
  } catch (error) {
    console.warn('the conversations could not be fetched', error)
    return false
  }
}

/** Where many write, the list would never stand still. ms */
const refreshInterval = 2000
let isPaused = false
let isDue = false

/** Fetches the conversations after a message has come or was read; the next ones wait for each other. */
export const refreshChatList = () => {
  isDue = isPaused
  if (isPaused) return
  isPaused = true
  void getChatList()
  setTimeout(() => {
    isPaused = false
    if (isDue) refreshChatList()
  }, refreshInterval)
}

/** Clears the count of a conversation that the player reads; false when the server doesn't know. */
export const markRead = async (talk: Pick<TalkItem, 'receiver_id' | 'talk_type'>) => {
  const { receiver_id, talk_type } = talk
  const reply = await $API.chat.clearUnread({ receiver_id, talk_type }).catch(() => undefined)
  if (reply?.code !== ImCode.ok) return false
  refreshChatList()
  return true
}
