import { computed, ref, watch } from 'vue'
import { $API } from '@/api'
import { ownProfile } from '@/account/profile'
import { onHide, onShow, onUnload } from '@/kit'
import { ImCode, type ChatMessage } from '@/records'
import { markRead } from './chatList'
import { useDelay } from '@/utils/timers'
import { useLatest } from '@/utils/useLatest'
import { useDialogue } from '@/store'
import { firstOfEachId } from '@/utils/chatRows'
import type { OpenTalk } from './openTalk'
import { belongsTo } from './rows'

const pageLength = 15
/** A push takes no longer than this, or it was lost. ms */
const pushTime = 1500

const byId = (a: ChatMessage, b: ChatMessage) => a.id - b.id

/**
 * The rows of the conversation that is open. Pushed ones come by themselves into the store's list;
 * older ones are asked for page by page.
 */
export const useConversation = (talk: OpenTalk) => {
  const dialogue = useDialogue()
  const isMine = belongsTo(talk, ownProfile()?.userBase.tolvaneId ?? '')
  const hasAll = ref(false)
  const isLoading = ref(false)
  const hasFailed = ref(false)
  let oldest = 0
  /** What the newest request asked for. */
  let asked = 0
  const ask = useLatest()

  dialogue.setChatList([])

  const load = async (record_id: number) => {
    const isWanted = ask()
    asked = record_id
    const { receiver_id, talk_type } = talk
    isLoading.value = true
    const reply = await $API.chat
      .ServeTalkRecords({ receiver_id, talk_type, record_id, limit: pageLength })
      .catch(() => undefined)
    if (!isWanted()) return
    isLoading.value = false
    hasFailed.value = reply?.code !== ImCode.ok || reply.data === 'ping'
    if (!reply || reply.code !== ImCode.ok || reply.data === 'ping') return
    const { rows = [], record_id: next } = reply.data
    if (!rows.length) hasAll.value = true
    else dialogue.setChatList(firstOfEachId([...rows, ...dialogue.chatList]).sort(byId))
    oldest = Number(next) || 0
  }

  const rows = computed(() => dialogue.chatList.filter(isMine))

  const read = () => void markRead(talk)
  let isShown = false
  onShow(() => {
    isShown = true
    read()
  })
  onHide(() => {
    isShown = false
    read()
  })
  onUnload(read)

  // The list of conversations comes anew with every message and every new connection: it also tells
  // of rows that no push brought.
  const unread = computed(() => {
    const own = dialogue.records.find(
      ({ receiver_id }) => `${receiver_id}` === `${talk.receiver_id}`,
    )
    return Number(own?.unread_num ?? 0)
  })
  let seen = 0
  watch(unread, (count) => {
    if (!count || !isShown) return
    const fresh = rows.value.filter(({ id }) => id > seen)
    seen = rows.value.at(-1)?.id ?? 0
    if (fresh.length < count) void load(0)
    read()
  })

  const lostPush = useDelay()

  return {
    /**
     * What the player sends comes back as a push. To be called before sending; what it gives, after
     * the server took the message: where no push came, the message is fetched.
     */
    expectPush: () => {
      const newest = rows.value.at(-1)?.id
      return () =>
        lostPush.start(pushTime, () => {
          if (rows.value.at(-1)?.id === newest) void load(0)
        })
    },
    rows,
    hasAll,
    isLoading,
    hasFailed,
    /** The newest page; also after the history was deleted. */
    async reload() {
      hasAll.value = false
      await load(0)
    },
    /** Once more what has failed. */
    retry: () => load(asked),
    loadOlder: async () => {
      if (!isLoading.value && !hasAll.value && oldest) await load(oldest)
    },
    forget: () => dialogue.setChatList([]),
  }
}
