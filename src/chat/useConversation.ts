import { ref, shallowRef, watch } from 'vue'
import { $API } from '@/api'
import { ownProfile } from '@/account/profile'
import { useShown } from '@/kit'
import { ImCode, type ChatMessage } from '@/records'
import { connections } from '@/server/webSocket'
import { useDialogue } from '@/store'
import { pushTimeout } from '@/utils/chatRows'
import { useDelay } from '@/utils/timers'
import { useLatest } from '@/utils/useLatest'
import { markRead } from './chatList'
import type { ChatAddress } from './openChatPage'
import { belongsTo, inOrder, same } from './rows'

const pageLength = 15

/**
 * Messages of an open chat. New ones are pushed. The newest page is reloaded whenever pushes may be
 * missing, and older pages are loaded as the player scrolls up.
 */
export const useConversation = (talk: ChatAddress) => {
  const dialogue = useDialogue()
  const self = ownProfile()?.userBase.tolvaneId ?? ''
  const isOfChat = belongsTo(talk, self)
  const isShown = useShown()

  const rows = shallowRef<readonly ChatMessage[]>([])
  const hasAll = ref(false)
  const isLoading = ref(false)
  const hasFailed = ref(false)
  let oldest = 0
  /** Id of the last message on the newest page that was loaded. */
  let newestLoaded: ChatMessage['id'] | undefined
  /** `record_id` of the last request: 0 for the newest page. */
  let lastRequested = 0
  const markLatest = useLatest()

  let isRead = true
  /**
   * Id of the newest message when the chat was last marked as read; undefined if the chat was
   * empty, null if it was never marked.
   */
  let lastMarked: ChatMessage['id'] | undefined | null = null
  const markAsRead = async () => {
    lastMarked = rows.value.at(-1)?.id
    isRead = false
    isRead = await markRead(talk)
  }

  /**
   * Loads the messages before `record_id`; 0 = the newest. Resolves with false if that fails or a
   * newer request has begun.
   */
  const load = async (record_id: number) => {
    const isWanted = markLatest()
    const known = rows.value
    lastRequested = record_id
    const { receiver_id, talk_type } = talk
    isLoading.value = true
    const reply = await $API.chat
      .ServeTalkRecords({ receiver_id, talk_type, record_id, limit: pageLength })
      .catch(() => undefined)
    if (!isWanted()) return false
    isLoading.value = false
    const data = reply?.code === ImCode.ok && reply.data !== 'ping' ? reply.data : undefined
    hasFailed.value = !data
    if (!data) return false

    const { record_id: next } = data
    const page = data.rows ?? []
    const overlaps = page.some(({ id }) => same(id, newestLoaded))
    // If the newest page doesn't contain `newestLoaded`, replace the shown messages with the page:
    // they were deleted, or messages between them and the page are missing. Keep messages that were
    // pushed since the request.
    const kept =
      record_id || overlaps ? rows.value : rows.value.filter((row) => !known.includes(row))
    rows.value = inOrder([...page, ...kept])
    if (record_id || !overlaps) {
      hasAll.value = !page.length || !Number(next)
      oldest = Number(next) || 0
    }
    if (record_id) return true
    newestLoaded = inOrder(page).at(-1)?.id
    const isMarked = isRead && same(lastMarked, rows.value.at(-1)?.id)
    if (isShown.value && !isMarked) void markAsRead()
    return true
  }
  const reload = () => load(0)

  // Load the chat whenever it is shown: that marks it as read. If marking has failed, try it again
  // when the chat is hidden.
  watch(
    isShown,
    (shown) => {
      if (shown) void reload()
      else if (!isRead) void markAsRead()
    },
    { immediate: true, flush: 'sync' },
  )
  watch(connections, () => isShown.value && reload())
  watch(
    () => dialogue.chatList,
    (messages) => {
      const own = messages.filter(isOfChat)
      if (!own.length) return
      rows.value = inOrder([...rows.value, ...own])
      if (!isShown.value || own.every(({ user_id }) => same(user_id, self))) return
      void (hasFailed.value ? reload() : markAsRead())
    },
    { flush: 'sync' },
  )

  const lostPush = useDelay()

  return {
    /**
     * Call before sending a message; call the returned function when the server may have accepted
     * it. Sent messages return as a push: if none arrives, the returned function reloads the chat.
     */
    expectPush: () => {
      const newest = rows.value.at(-1)?.id
      return () =>
        lostPush.start(pushTimeout, () => {
          if (rows.value.at(-1)?.id === newest) void reload()
        })
    },
    rows,
    hasAll,
    isLoading,
    hasFailed,
    reload,
    /** Repeats the request that has failed. */
    retry: () => load(lastRequested),
    loadOlder: async () => {
      if (!isLoading.value && !hasAll.value && oldest) await load(oldest)
    },
    /** Call when the history was deleted. */
    async clear() {
      rows.value = []
      await reload()
    },
  }
}
