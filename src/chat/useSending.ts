import { ref } from 'vue'
import { $API } from '@/api'
import { uploadFileToTencentClound } from '@/api/upload-pictures/Cos'
import { pickPicture, type PictureSource } from '@/account/avatar'
import { showWaiting, toast } from '@/kit'
import { ImCode } from '@/records'
import { useBusy } from '@/utils/useBusy'
import type { OpenTalk } from './openTalk'

const giftTries = 3
const giftPause = 2000

const pause = (ms: number) => new Promise((resolve) => setTimeout(resolve, ms))

/**
 * What the player sends into a conversation. It shows once it comes back as a push, of which
 * `expectPush` of the conversation takes care.
 */
export const useSending = (talk: OpenTalk, expectPush: () => () => void) => {
  const { receiver_id, talk_type } = talk
  const content = ref('')

  const { busy, run: sendText } = useBusy(async () => {
    const text = content.value
    const isTaken = expectPush()
    const reply = await $API.chat
      .getSendUserChat({ receiver_id, talk_type, text })
      .catch(() => undefined)
    if (!reply) return toast('发送失败，请检查网络！')
    if (reply.code !== ImCode.ok) return
    isTaken()
    // He may be writing the next one already.
    if (content.value === text) content.value = ''
  })

  const { run: sendPicture } = useBusy(async (source: PictureSource) => {
    const path = await pickPicture(source)
    if (!path) return
    const endWaiting = showWaiting('发送中...', { blocks: false })
    try {
      const image = await uploadFileToTencentClound(path.slice(path.lastIndexOf('/') + 1), path)
      const isTaken = expectPush()
      await $API.chat.sendImg({ receiver_id, talk_type, image })
      isTaken()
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
      for (let time = 0; time < giftTries; time += 1) {
        const reply = await $API.chat
          .sendGift({ receiver_id, talk_type, ...given })
          .catch(() => undefined)
        if (reply) return isTaken()
        await pause(giftPause)
      }
    },
  }
}
