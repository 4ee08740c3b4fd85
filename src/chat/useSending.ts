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

/** What the player sends into a conversation. A message shows once it comes back as a push. */
export const useSending = (talk: OpenTalk) => {
  const { receiver_id, talk_type } = talk
  const content = ref('')

  const { busy, run: sendText } = useBusy(async () => {
    const text = content.value
    const reply = await $API.chat
      .getSendUserChat({ receiver_id, talk_type, text })
      .catch(() => undefined)
    if (!reply) return toast('发送失败，请检查网络！')
    // He may be writing the next one already.
    if (reply.code === ImCode.ok && content.value === text) content.value = ''
  })

  const { run: sendPicture } = useBusy(async (source: PictureSource) => {
    const path = await pickPicture(source)
    if (!path) return
    const endWaiting = showWaiting('发送中...', { blocks: false })
    try {
      const image = await uploadFileToTencentClound(path.slice(path.lastIndexOf('/') + 1), path)
      await $API.chat.sendImg({ receiver_id, talk_type, image })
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
      for (let time = 0; time < giftTries; time += 1) {
        const reply = await $API.chat
          .sendGift({ receiver_id, talk_type, ...given })
          .catch(() => undefined)
        if (reply) return
        await pause(giftPause)
      }
    },
  }
}
