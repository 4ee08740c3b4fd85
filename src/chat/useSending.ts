import { computed, ref, shallowReactive, watch } from 'vue'
import { $API } from '@/api'
import { uploadFileToTencentClound } from '@/api/upload-pictures/Cos'
import { pickPicture, type PictureSource } from '@/account/avatar'
import { ownProfile } from '@/account/profile'
import { http, toast, whileWaiting } from '@/kit'
import { type ChatMessage, ImCode, type ImReply } from '@/records'
import { retry } from '@/server/once'
import { doesOnce } from '@/server/repeats'
import { newRequestId, tellNoAnswer } from '@/server/request'
import { useUnsentText } from '@/utils/useUnsentText'
import type { OpenTalk } from './openTalk'
import type { useConversation } from './useConversation'

const giftTries = 3
/** So long a message without an answer is looked for before it counts as lost. ms */
const searchTimeout = 3000

type RowTest = (row: ChatMessage) => boolean

const contentOf = async (path: string) =>
  (await http<Blob>({ url: path, asBlob: true })).body.text()

/**
 * What the player sends into a conversation. It shows once it comes back as a push, of which
 * `expectPush` of the conversation takes care. Nothing waits for what was sent before.
 */
export const useSending = (
  talk: OpenTalk,
  { rows, hasAll, reload, expectPush }: ReturnType<typeof useConversation>,
) => {
  const { receiver_id, talk_type } = talk
  const content = ref('')
  const self = `${ownProfile()?.userBase.tolvaneId}`

  const { keep, clear, write, onTap } = useUnsentText(content)
  const reportLost = (text: string) => {
    keep(text)
    toast('发送失败，请检查网络！')
  }

  /** The message itself tells as well as its answer that it was sent, and may come long before. */
  const deliver = async (isIt: RowTest, answer: Promise<ImReply>) => {
    const onAccepted = expectPush()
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
    if (end === 'taken') onAccepted()
    return end
  }

  /** Without an answer they may have got through: the conversation tells before one is sent again. */
  const lostTexts = new Map<string, RowTest>()
  /** By their address in the storage. */
  const lostPictures = new Map<string, { readonly path: string; readonly isIt: RowTest }>()
  const findLost = (now: readonly ChatMessage[]) => {
    lostPictures.forEach(({ isIt }, image) => now.some(isIt) && lostPictures.delete(image))
    lostTexts.forEach((isIt, text) => {
      if (!now.some(isIt)) return
      lostTexts.delete(text)
      clear(text)
    })
  }
  watch(rows, findLost, { flush: 'sync' })
  const searchRows = () =>
    Promise.race([reload(), new Promise((end) => setTimeout(end, searchTimeout))])

  /** Only a later row can be the text. While none is known, nobody can tell which ones are. */
  const newestId = () => rows.value.at(-1)?.id ?? (hasAll.value ? 0 : Infinity)

  const postText = async (text: string) => {
    if (lostTexts.has(text)) {
      if (!(await reload())) return reportLost(text)
      if (!lostTexts.delete(text)) return
    }
    const after = newestId()
    const isIt: RowTest = (row) =>
      row.id > after && row.content === text && `${row.user_id}` === self
    const end = await deliver(isIt, $API.chat.getSendUserChat({ receiver_id, talk_type, text }))
    if (end === 'refused') {
      keep(text)
      toast('发送失败')
    }
    if (end !== 'lost') return
    lostTexts.set(text, isIt)
    await searchRows()
    if (lostTexts.has(text)) reportLost(text)
  }

  /** The same words once more wait for the first: its row would pass for theirs. */
  const pendingTexts = shallowReactive(new Map<string, Promise<void>>())
  const sendText = async () => {
    const text = content.value
    if (!text) return
    // He may write the next one meanwhile.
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
    if (lost && !(await reload())) return tellNoAnswer()
    if (lost && !lostPictures.delete(lost)) return
    // Each upload gets a new name.
    const name = path.slice(path.lastIndexOf('/') + 1)
    const image = lost ?? (await uploadFileToTencentClound(name, path))
    const isIt: RowTest = (row) => !!row.image?.endsWith(image.slice(image.lastIndexOf('/')))
    const end = await deliver(isIt, $API.chat.sendImg({ receiver_id, talk_type, image }))
    if (end !== 'lost') return
    lostPictures.set(image, { path, isIt })
    await searchRows()
    if (lostPictures.has(image)) tellNoAnswer()
  }

  const sendPicture = async (source: PictureSource) => {
    const path = await pickPicture(source)
    if (!path) return
    await whileWaiting('发送中...', postPicture(path).catch(tellNoAnswer), { blocks: false })
  }

  return {
    content,
    /** A text is on its way, and he writes no other. */
    busy: computed(() => pendingTexts.size > 0 && !content.value),
    write,
    onTap,
    sendText,
    sendPicture,
    /** Tells of a gift that is paid already: it is only told again, never bought again. */
    async tellGift(given: { gift_id: number; gift_count: number }) {
      const isTaken = expectPush()
      const told = { receiver_id, talk_type, requestId: newRequestId(), ...given }
      // Each time a server that knows no ids would tell of another gift.
      const isWanted = () => doesOnce('im')
      await retry(() => $API.chat.sendGift(told), { tries: giftTries, isWanted }).catch(() => {})
      isTaken()
    },
  }
}
