import { $API } from '@/api'
import { refusalText } from '@/controls/refusalText'
import { setTabBadge, setTabRedDot } from '@/kit'
import { ImCode, type TalkItem } from '@/records'
import { useDialogue } from '@/store'

const chatTab = 2

/** Stores the chat tab's conversations, and shows the number of unread messages on that tab. */
export const storeChats = (talks: readonly TalkItem[]) => {
  const unread = talks.reduce((sum, talk) => sum + Number(talk.unread_num), 0)
  setTabRedDot(chatTab, unread > 0)
  setTabBadge(chatTab, unread > 0 ? `${unread}` : '')
  useDialogue().UPDATE_DIALOGUE(talks)
}

/** Numbers of the last request and of the one whose reply is shown. Older replies are dropped. */
let lastRequest = 0
let shownRequest = 0

/**
 * Loads the chat tab's conversations. If that fails, `failure` is the server's message; undefined if
 * no reply arrived.
 */
export const getChatList = async () => {
  const request = ++lastRequest
  try {
    const reply = await $API.chat.serveGetTalkList()
    const { code, data } = reply
    if (code !== ImCode.ok || !Array.isArray(data))
      return { hasLoaded: false, failure: refusalText(reply) }
    if (request > shownRequest) {
      shownRequest = request
      storeChats(data)
    }
    return { hasLoaded: true }
  } catch (error) {
    console.warn('the conversations could not be loaded', error)
    return { hasLoaded: false }
  }
}

/** Shortest time between two reloads, in ms: otherwise the list might change all the time. */
const minRefreshInterval = 2000
let isPaused = false
let isDue = false

/** Reloads the conversations after a message was received or read, but not too often. */
export const refreshChatList = () => {
  isDue = isPaused
  if (isPaused) return
  isPaused = true
  void getChatList()
  setTimeout(() => {
    isPaused = false
    if (isDue) refreshChatList()
  }, minRefreshInterval)
}

/** Marks a conversation as read on the server. Resolves with false if that fails. */
export const markRead = async (talk: Pick<TalkItem, 'receiver_id' | 'talk_type'>) => {
  const { receiver_id, talk_type } = talk
  const reply = await $API.chat.clearUnread({ receiver_id, talk_type }).catch(() => undefined)
  if (reply?.code !== ImCode.ok) return false
  refreshChatList()
  return true
}
