import { computed, ref, shallowRef } from 'vue'
import { $API } from '@/api'
import { toast } from '@/kit'
import { isAccepted, type TakenSeat, type TalkItem } from '@/records'
import { useGame } from '@/store'
import { playClick } from '@/utils/tap'
import { useLatest } from '@/utils/useLatest'
import { fetchTalks, isGroup, openConversation, sendMessage, userOf } from './talks'
import { useDraft } from './useDraft'

/** Shortest time between two messages, in ms. */
const minSendInterval = 1000

/** Returns the open conversation: the other player, the messages, and functions to send more. */
export const useTalk = () => {
  const game = useGame()
  const current = shallowRef<TalkItem>()
  const draft = useDraft(current)
  /** Whether the messages could not be loaded. */
  const isFailed = ref(false)
  const isSending = ref(false)
  /** Time of sending the last message, by `performance.now()`: phone clocks may be set back. */
  let sentAt = -minSendInterval
  const markLatest = useLatest(() => game.gameId)

  const select = async (row: TalkItem) => {
    current.value = row
    isFailed.value = false
    const isLoaded = await openConversation(row)
    if (current.value === row) isFailed.value = !isLoaded
  }

  const post = async (talk: TalkItem, text: string, onLate = () => {}) => {
    const isSent = await sendMessage(talk, text, onLate)
    if (!isSent) toast('发送失败')
    return isSent
  }

  return {
    current,
    draft,
    isFailed,
    isSending,
    select,
    /** The other player; undefined if there is none, e.g. in the channel of the evil players. */
    partner: computed(() => {
      const user = current.value && !isGroup(current.value) ? userOf(current.value) : undefined
      return user && user.isEmpty !== 1 ? (user as TakenSeat) : undefined
    }),
    rows: computed(() => game.localChatData[current.value?.receiver_id ?? ''] ?? []),

    /** Opens the first conversation, unless the player has chosen another or closed the panel. */
    async open(isOpen: () => boolean) {
      if (!game.gameChatPlayerList.length && game.isStart) await fetchTalks()
      const [first] = game.gameChatPlayerList
      if (first && !current.value && isOpen()) await select(first)
    },
    leave() {
      current.value = undefined
      game.setCurrentReceiverId('')
      game.setCurrentTalkType(1)
    },

    async send() {
      const talk = current.value
      const { text, keep, clear, onTap } = draft.value
      const isEarly = performance.now() - sentAt <= minSendInterval
      if (!talk || !text.trim() || isSending.value || isEarly) return
      await onTap(async () => {
        playClick()
        isSending.value = true
        clear(text)
        const isSent = await post(talk, text, () => clear(text))
        isSending.value = false
        if (isSent) sentAt = performance.now()
        else keep(text)
      })
    },
    /** Sends the spy's information to the open conversation. */
    async sendSpyContent() {
      const talk = current.value
      if (!talk || isSending.value) return
      isSending.value = true
      const isWanted = markLatest()
      const reply = await $API.game
        .ostravelGetSpyContent({ gId: game.gameId })
        .catch(() => undefined)
      if (isWanted() && isAccepted(reply) && reply.strContent) await post(talk, reply.strContent)
      isSending.value = false
    },
  }
}
