import { ref, watch } from 'vue'
import { $API } from '@/api'
import { uploadFileToTencentClound } from '@/api/upload-pictures/Cos'
import { pickPicture, type PictureSource } from '@/account/avatar'
import { ownProfile } from '@/account/profile'
import { http, showWaiting, toast } from '@/kit'
import { type ChatMessage, ImCode, type ImReply } from '@/records'
import { insist } from '@/server/once'
import { newRequestId, tellNoAnswer } from '@/server/request'
import { useBusy } from '@/utils/useBusy'
import type { OpenTalk } from './openTalk'
import type { useConversation } from './useConversation'

const giftTries = 3
/** So long a message without an answer is looked for before it counts as lost. ms */
const lookTime = 3000

type IsIt = (row: ChatMessage) => boolean

const contentOf = async (path: string) =>
  (await http<Blob>({ url: path, asBlob: true })).body.text()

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

  /** The message itself tells as well as its answer that it was sent, and may come long before. */
  const deliver = async (isIt: IsIt, answer: Promise<ImReply>) => {
    const isTaken = expectPush()
    let stop = () => {}
    const arrival = new Promise<'sent'>((resolve) => {
      stop = watch(rows, (now) => now.some(isIt) && resolve('sent'), { flush: 'sync' })
    })
    const outcome = answer.then(
      ({ code }) => (code === ImCode.ok ? 'taken' : 'refused'),
      () => 'lost' as const,
    )
    const end = await Promise.race([arrival, outcome])
    stop()
    if (end === 'taken') isTaken()
    return end
  }

  /** Without an answer they may have got through: the conversation tells before one is sent again. */
  let lostText: { readonly text: string; readonly isIt: IsIt } | undefined
  /** `image` is its address in the storage. */
  let lostPicture: (Record<'path' | 'image', string> & { readonly isIt: IsIt }) | undefined
  const findLost = (now: readonly ChatMessage[]) => {
    if (lostPicture && now.some(lostPicture.isIt)) lostPicture = undefined
    if (!lostText || !now.some(lostText.isIt)) return
    clear(lostText.text)
    lostText = undefined
  }
  watch(rows, findLost, { flush: 'sync' })
  const look = () => Promise.race([reload(), new Promise((end) => setTimeout(end, lookTime))])

  const { busy, run: sendText } = useBusy(async () => {
    const text = content.value
    if (lostText?.text === text) {
      if (!(await reload())) return toast('发送失败，请检查网络！')
      if (!lostText) return
    }
    const after = rows.value.at(-1)?.id ?? 0
    const isIt: IsIt = (row) => row.id > after && row.content === text && `${row.user_id}` === self
    const end = await deliver(isIt, $API.chat.getSendUserChat({ receiver_id, talk_type, text }))
    if (end === 'refused') return
    if (end !== 'lost') return clear(text)
    lostText = { text, isIt }
    await look()
    if (lostText) toast('发送失败，请检查网络！')
  })

  const postPicture = async (path: string) => {
    const isSame = lostPicture && (await contentOf(lostPicture.path)) === (await contentOf(path))
    if (isSame && !(await reload())) return tellNoAnswer()
    if (isSame && !lostPicture) return
    // Each upload gets a new name.
    const name = path.slice(path.lastIndexOf('/') + 1)
    const image = (isSame && lostPicture?.image) || (await uploadFileToTencentClound(name, path))
    const isIt: IsIt = (row) => !!row.image?.endsWith(image.slice(image.lastIndexOf('/')))
    const end = await deliver(isIt, $API.chat.sendImg({ receiver_id, talk_type, image }))
    lostPicture = end === 'lost' ? { path, image, isIt } : undefined
    if (!lostPicture) return
    await look()
    if (lostPicture) tellNoAnswer()
  }

  const { run: sendPicture } = useBusy(async (source: PictureSource) => {
    const path = await pickPicture(source)
    if (!path) return
    const endWaiting = showWaiting('发送中...', { blocks: false })
    await postPicture(path).finally(endWaiting)
  })

  return {
    content,
    busy,
    sendText,
    sendPicture,
    /** Tells of a gift that is paid already: it is only told again, never bought again. */
    async tellGift(given: { gift_id: number; gift_count: number }) {
      const isTaken = expectPush()
      const told = { receiver_id, talk_type, requestId: newRequestId(), ...given }
      const reply = await insist(() => $API.chat.sendGift(told), { tries: giftTries }).catch(
        () => undefined,
      )
      if (reply) isTaken()
    },
  }
}
