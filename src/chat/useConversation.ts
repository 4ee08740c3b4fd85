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
import type { OpenTalk } from './openTalk'
import { belongsTo, inOrder, same } from './rows'

const pageLength = 15

/**
 * The rows of an open conversation. New ones are pushed; the newest page is fetched whenever pushes
 * may have been missed, and older ones as the player reads up to them.
 */
export const useConversation = (talk: OpenTalk) => {
  const dialogue = useDialogue()
  const self = ownProfile()?.userBase.tolvaneId ?? ''
  const isOfChat = belongsTo(talk, self)
  const isShown = useShown()

  const rows = shallowRef<readonly ChatMessage[]>([])
  const hasAll = ref(false)
  const isLoading = ref(false)
  const hasFailed = ref(false)
  let oldest = 0
  /** The last row of the newest page that came. */
  let newestLoaded: ChatMessage['id'] | undefined
  /** What the newest request asked for. */
  let lastRequested = 0
  const dropEarlier = useLatest()

  let isRead = true
  /** Newest message when the chat was last marked as read; undefined if it was empty, null before. */
  let lastMarked: ChatMessage['id'] | undefined | null = null
  const markAsRead = async () => {
    lastMarked = rows.value.at(-1)?.id
    isRead = false
    isRead = await markRead(talk)
  }

  /** Fetches the rows before one, or the newest; false when they did not come. */
  const load = async (record_id: number) => {
    const isWanted = dropEarlier()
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
    // A newest page without the joint replaces what is shown: that was deleted, or others are missing
    // in between. What was pushed since the request stays.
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

  // Only what the player has seen counts as read.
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
     * What the player sends comes back as a push. To be called before sending; what it gives, after
     * the server took the message: where no push came, the message is fetched.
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
    /** Once more what has failed. */
    retry: () => load(lastRequested),
    loadOlder: async () => {
      if (!isLoading.value && !hasAll.value && oldest) await load(oldest)
    },
    /** The history was deleted. */
    async clear() {
      rows.value = []
      await reload()
    },
  }
}
