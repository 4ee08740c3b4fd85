import { computed, ref, shallowReactive, watch } from 'vue'
import { $API } from '@/api'
import { uploadFileToTencentClound } from '@/api/upload-pictures/Cos'
import { pickPicture, type PictureSource } from '@/account/avatar'
import { ownProfile } from '@/account/profile'
import { http, toast, whileWaiting } from '@/kit'
import { type ChatMessage, ImCode, type ImReply } from '@/records'
import { retry } from '@/server/once'
import { recognisesRepeats } from '@/server/repeats'
import { newRequestId, toastNoReply } from '@/server/request'
import { useFailedTexts } from '@/utils/useFailedTexts'
import type { ChatAddress } from './openChatPage'
import type { useConversation } from './useConversation'

const giftTries = 3
/**
 * If sending a message gets no reply, the app reloads the chat to see if the message is there. It
 * waits for that no longer than this time, in ms.
 */
const lostMessageTimeout = 3000

type RowTest = (row: ChatMessage) => boolean

const contentOf = async (path: string) =>
  (await http<Blob>({ url: path, asBlob: true })).body.text()

/**
 * Sends texts, pictures and notes about gifts to a chat. They are shown when they return as a push;
 * if no push arrives, `expectPush` reloads the chat. Messages don't wait for each other, except a
 * text that is the same as a pending one.
 */
export const useSending = (
  talk: ChatAddress,
  { rows, hasAll, reload, expectPush }: ReturnType<typeof useConversation>,
) => {
  const { receiver_id, talk_type } = talk
  const content = ref('')
  const self = `${ownProfile()?.userBase.tolvaneId}`

  const { keep, clear, write, onTap } = useFailedTexts(content)
  const reportLost = (text: string) => {
    keep(text)
    toast('发送失败，请检查网络！')
  }

  /**
   * Resolves with "sent" if the message appears in the chat before the reply; otherwise with
   * "taken" if the server accepts it, "refused" if not, or "lost" if no reply arrives.
   */
  const deliver = async (matches: RowTest, answer: Promise<ImReply>) => {
    const onAccepted = expectPush()
    let stop = () => {}
    const arrival = new Promise<'sent'>((resolve) => {
      stop = watch(rows, (now) => now.some(matches) && resolve('sent'), { flush: 'sync' })
    })
    const outcome = answer.then(
      ({ code }) => (code === ImCode.ok ? 'taken' : 'refused'),
      () => 'lost' as const,
    )
    const end = await Promise.race([arrival, outcome])
    stop()
    if (end === 'taken') onAccepted()
    return end
  }

  /**
   * Texts without a reply, each with a function that recognises its message in the chat. A text may
   * have arrived, so the chat is reloaded before the same text is sent again.
   */
  const lostTexts = new Map<string, RowTest>()
  /** Pictures that were sent without a reply, by the address to which they were uploaded. */
  const lostPictures = new Map<string, { readonly path: string; readonly matches: RowTest }>()
  const forgetArrived = (now: readonly ChatMessage[]) => {
    lostPictures.forEach(({ matches }, image) => now.some(matches) && lostPictures.delete(image))
    lostTexts.forEach((matches, text) => {
      if (!now.some(matches)) return
      lostTexts.delete(text)
      clear(text)
    })
  }
  watch(rows, forgetArrived, { flush: 'sync' })
  const searchRows = () =>
    Promise.race([reload(), new Promise((end) => setTimeout(end, lostMessageTimeout))])

  /** Highest known id: a new text gets a higher one. Infinity until the chat is loaded. */
  const newestId = () => rows.value.at(-1)?.id ?? (hasAll.value ? 0 : Infinity)

  const postText = async (text: string) => {
    if (lostTexts.has(text)) {
      if (!(await reload())) return reportLost(text)
      if (!lostTexts.delete(text)) return
    }
    const after = newestId()
    const matches: RowTest = (row) =>
      row.id > after && row.content === text && `${row.user_id}` === self
    const end = await deliver(matches, $API.chat.getSendUserChat({ receiver_id, talk_type, text }))
    if (end === 'refused') {
      keep(text)
      toast('发送失败')
    }
    if (end !== 'lost') return
    lostTexts.set(text, matches)
    await searchRows()
    if (lostTexts.has(text)) reportLost(text)
  }

  /**
   * Texts that are being sent. If the player sends the same text twice, the second waits for the
   * first: otherwise one message in the chat would count for both.
   */
  const pendingTexts = shallowReactive(new Map<string, Promise<void>>())
  const sendText = async () => {
    const text = content.value
    if (!text) return
    // Empty the field at once, so that the player can write the next text.
    clear(text)
    const first = pendingTexts.get(text)
    const sent = first ? first.then(() => postText(text)) : postText(text)
    pendingTexts.set(text, sent)
    await sent
    if (pendingTexts.get(text) === sent) pendingTexts.delete(text)
  }

  const findSame = async (path: string) => {
    if (!lostPictures.size) return
    const picture = await contentOf(path)
    for (const [image, lost] of lostPictures)
      if ((await contentOf(lost.path)) === picture) return image
  }

  const postPicture = async (path: string) => {
    const lost = await findSame(path)
    if (lost && !(await reload())) return toastNoReply()
    if (lost && !lostPictures.delete(lost)) return
    // Use the lost picture's address again, so that `matches` finds its message, too. A new upload
    // would get another address.
    const name = path.slice(path.lastIndexOf('/') + 1)
    const image = lost ?? (await uploadFileToTencentClound(name, path))
    const matches: RowTest = (row) => !!row.image?.endsWith(image.slice(image.lastIndexOf('/')))
    const end = await deliver(matches, $API.chat.sendImg({ receiver_id, talk_type, image }))
    if (end !== 'lost') return
    lostPictures.set(image, { path, matches })
    await searchRows()
    if (lostPictures.has(image)) toastNoReply()
  }

  const sendPicture = async (source: PictureSource) => {
    const path = await pickPicture(source)
    if (!path) return
    await whileWaiting('发送中...', postPicture(path).catch(toastNoReply), { blocks: false })
  }

  return {
    content,
    /** Whether a text is being sent and the player isn't writing another one. */
    busy: computed(() => pendingTexts.size > 0 && !content.value),
    write,
    onTap,
    sendText,
    sendPicture,
    /** Sends the message about a gift that is already paid. A retry never buys the gift again. */
    async sendGiftMessage(given: { gift_id: number; gift_count: number }) {
      const onAccepted = expectPush()
      const message = { receiver_id, talk_type, requestId: newRequestId(), ...given }
      // Retry only if the server recognises repeated requests: others would add a message for each.
      const isWanted = () => recognisesRepeats('im')
      await retry(() => $API.chat.sendGift(message), { tries: giftTries, isWanted }).catch(() => {})
      onAccepted()
    },
  }
}
