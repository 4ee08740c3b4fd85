import { ref, watch } from 'vue'
import { $API } from '@/api'
import { uploadFileToTencentClound } from '@/api/upload-pictures/Cos'
import { pickPicture, type PictureSource } from '@/account/avatar'
import { ownProfile } from '@/account/profile'
import { showWaiting, toast } from '@/kit'
import { type ChatMessage, ImCode } from '@/records'
import { newRequestId } from '@/server/request'
import { useBusy } from '@/utils/useBusy'
import type { OpenTalk } from './openTalk'
import type { useConversation } from './useConversation'

const giftTries = 3
const giftPause = 2000

const pause = (ms: number) => new Promise((resolve) => setTimeout(resolve, ms))

/**
 * What the player sends into a conversation. It shows once it comes back as a push, of which
 * `expectPush` of the conversation takes care.
 */
export const useSending = (
  talk: OpenTalk,
  { rows, reload, expectPush }: ReturnType<typeof useConversation>,
) => {
  const { receiver_id, talk_type } = talk
  const content = ref('')
  const self = `${ownProfile()?.userBase.tolvaneId}`

  const clear = (text: string) => {
    // He may be writing the next one already.
    if (content.value === text) content.value = ''
  }

  /** A text without an answer, and the newest message before it: it may have got through. */
  let unanswered: { readonly text: string; readonly after: number } | undefined
  const findUnanswered = () => {
    const { text, after } = unanswered ?? {}
    const isIt = (row: ChatMessage) =>
      row.id > Number(after) && row.content === text && `${row.user_id}` === self
    if (text === undefined || !rows.value.some(isIt)) return
    unanswered = undefined
    clear(text)
  }
  watch(rows, findUnanswered, { flush: 'sync' })

  const { busy, run: sendText } = useBusy(async () => {
    const text = content.value
    if (unanswered?.text === text) {
      if (!(await reload())) return toast('发送失败，请检查网络！')
      if (!unanswered) return
    }
    const after = rows.value.at(-1)?.id ?? 0
    const isTaken = expectPush()
    const reply = await $API.chat
      .getSendUserChat({ receiver_id, talk_type, text })
      .catch(() => undefined)
    if (reply && reply.code !== ImCode.ok) return
    isTaken()
    if (reply) return clear(text)
    unanswered = { text, after }
    findUnanswered()
    if (unanswered) toast('发送失败，请检查网络！')
  })

  const { run: sendPicture } = useBusy(async (source: PictureSource) => {
    const path = await pickPicture(source)
    if (!path) return
    const endWaiting = showWaiting('发送中...', { blocks: false })
    try {
      const image = await uploadFileToTencentClound(path.slice(path.lastIndexOf('/') + 1), path)
      const isTaken = expectPush()
      await $API.chat.sendImg({ receiver_id, talk_type, image }).finally(isTaken)
    } finally {
      endWaiting()
    }
  })

  return {
    content,
    busy,
    sendText,
    sendPicture,
    /** Tells of a gift that is paid already: it is only told again, never bought again. */
    async tellGift(given: { gift_id: number; gift_count: number }) {
      const isTaken = expectPush()
      const requestId = newRequestId()
      for (let time = 0; time < giftTries; time += 1) {
        const reply = await $API.chat
          .sendGift({ receiver_id, talk_type, requestId, ...given })
          .catch(() => undefined)
        if (reply) return isTaken()
        await pause(giftPause)
      }
    },
  }
}
