/*
 * Drives `useSending` with a hand-made conversation. A test plays the server: it settles the
 * mocked request or leaves it open, and replaces `rows` to make a message appear, either directly,
 * as a push would, or inside `reload`, as a reloaded history would. `rows` is shared by the tests
 * and is reset to message 1, "在吗", so a text sent from there matches rows with an id above 1.
 */
import { beforeEach, expect, it, vi } from 'vitest'
import { shallowRef } from 'vue'
import { $API } from '@/api'
import { storage } from '@/kit'
import type { ChatMessage } from '@/records'
import type { useConversation } from './useConversation'
import { useSending } from './useSending'

/**
 * `vi.mock` factories are moved above the imports, so the mocks they use must be hoisted as well.
 */
const toast = vi.hoisted(() => vi.fn())
const http = vi.hoisted(() => vi.fn())
vi.mock('@/kit', async (original) => ({
  ...(await original<object>()),
  toast,
  http,
  whileWaiting: (_: string, answer: Promise<unknown>) => answer,
}))
const picked = vi.hoisted(() => vi.fn())
vi.mock('@/account/avatar', () => ({ pickPicture: picked }))
const upload = vi.hoisted(() => vi.fn())
vi.mock('@/api/upload-pictures/Cos', () => ({ uploadFileToTencentClound: upload }))
vi.mock('@/account/profile', () => ({ ownProfile: () => ({ userBase: { tolvaneId: 5 } }) }))

const accepted = { code: 200, message: '', data: undefined }
const row = (id: number, content: string) => ({ id, user_id: 5, content }) as ChatMessage

/**
 * Shallow: the watchers in `useSending` react when the array is replaced, not when a row is pushed
 * into it.
 */
const rows = shallowRef<readonly ChatMessage[]>([])
const hasAll = shallowRef(false)
const reload = vi.fn(async () => true)
const start = () =>
  useSending({ receiver_id: 6, talk_type: 1, name: '' }, {
    rows,
    hasAll,
    reload,
    expectPush: () => () => {},
  } as unknown as ReturnType<typeof useConversation>)

beforeEach(() => {
  vi.restoreAllMocks()
  reload.mockReset().mockResolvedValue(true)
  toast.mockReset()
  rows.value = [row(1, '在吗')]
})

it('does not send a text again if only its reply was lost', async () => {
  const send = vi.spyOn($API.chat, 'getSendUserChat').mockRejectedValueOnce(undefined)
  const { content, sendText } = start()
  content.value = '在吗'
  await sendText()
  expect(content.value).toBe('在吗')
  // The second `sendText` reloads before it sends. Message 2 has the same text and an id above 1,
  // so the lost text is forgotten and no request is made; message 1 doesn't count.
  reload.mockImplementationOnce(async () => {
    rows.value = [...rows.value, row(2, '在吗')]
    return true
  })
  await sendText()
  expect(content.value).toBe('')
  expect(send).toHaveBeenCalledTimes(1)
})

it('sends a text again if it has not arrived', async () => {
  const send = vi.spyOn($API.chat, 'getSendUserChat').mockRejectedValueOnce(undefined)
  send.mockResolvedValue(accepted)
  const { content, sendText } = start()
  content.value = '在吗'
  await sendText()
  await sendText()
  expect(send).toHaveBeenCalledTimes(2)
  expect(content.value).toBe('')
})

it('does not take an old message for a lost one with the same text while the history is loading', async () => {
  const history = rows.value
  // With no rows and `hasAll` false, the highest known id is Infinity, so message 1 can't match
  // when `reload` brings it. With 0 it would, and the loss would go unreported.
  rows.value = []
  vi.spyOn($API.chat, 'getSendUserChat').mockRejectedValueOnce(undefined)
  reload.mockImplementationOnce(async () => {
    rows.value = history
    return true
  })
  const { content, sendText } = start()
  content.value = '在吗'
  await sendText()
  expect([content.value, toast.mock.calls.length]).toEqual(['在吗', 1])
})

it('sends the next text without waiting for a reply, and puts lost ones back into the field', async () => {
  const losses: (() => void)[] = []
  const send = vi.spyOn($API.chat, 'getSendUserChat')
  send.mockImplementation(() => new Promise((_, lose) => losses.push(lose)))
  const { content, busy, sendText } = start()
  const write = (text: string) => {
    content.value = text
    return sendText()
  }
  const sent = [write('在吗'), write(''), write('一起玩吗')]
  expect(send.mock.calls.map(([{ text }]) => text)).toEqual(['在吗', '一起玩吗'])
  expect([busy.value, content.value]).toEqual([true, ''])
  content.value = '三缺'
  losses[0]()
  await sent[0]
  rows.value = [...rows.value, row(2, '一起玩吗')]
  await sent[2]
  expect([busy.value, content.value]).toEqual([false, '三缺'])
  content.value = ''
  expect(content.value).toBe('在吗')
  // Message 3 counts as the first text, which was sent when the newest id was 1, so the text
  // leaves the field.
  rows.value = [...rows.value, row(3, '在吗')]
  expect(content.value).toBe('')
})

it('puts a refused text back into the field, even if the same text has just been sent', async () => {
  const send = vi.spyOn($API.chat, 'getSendUserChat').mockReturnValueOnce(new Promise(() => {}))
  send.mockResolvedValueOnce({ ...accepted, code: 400 })
  const { content, sendText } = start()
  content.value = '好'
  void sendText()
  content.value = '好'
  const second = sendText()
  // The second text waits for the first, so it needs an id above 2 and this message counts for the
  // first alone. Sent at once, both would match it and the refusal would go unnoticed.
  rows.value = [...rows.value, row(2, '好')]
  await second
  expect([content.value, toast.mock.calls]).toEqual(['好', [['发送失败']]])
})

it('stops waiting for the reply when the text appears in the chat', async () => {
  vi.spyOn($API.chat, 'getSendUserChat').mockReturnValue(new Promise(() => {}))
  const { content, busy, sendText } = start()
  content.value = '在吗'
  const sent = sendText()
  expect(busy.value).toBe(true)
  rows.value = [...rows.value, row(2, '在吗')]
  await sent
  expect([busy.value, content.value]).toEqual([false, ''])
})

it.each([
  ['is found in the chat', true, 0, 1],
  ['is found when the player sends it again', false, 1, 1],
  ['is sent again if it has not arrived', false, 1, 2],
])('a picture without a reply %s', async (_, isThereAtOnce, warnings, messages) => {
  const send = vi.spyOn($API.chat, 'sendImg').mockRejectedValueOnce(undefined)
  send.mockResolvedValue(accepted)
  // Each time it is picked or uploaded, the same picture gets another address.
  http.mockResolvedValue({ status: 200, body: new Blob(['cat']) })
  // Picks and uploads share the counter: the first pick gets 1, its upload 2. A lost picture must
  // thus be recognised by its content, "cat", not by its address.
  let names = 0
  picked.mockReset().mockImplementation(async () => `blob:${++names}#/picture.jpg`)
  upload.mockReset().mockImplementation(async () => `pictures.example/${++names}.jpg`)
  const show = async () => {
    // Reads the address that was sent, because a row matches by the end of its address, here
    // `/2.jpg`.
    const image = `${send.mock.calls[0][0].image}`
    rows.value = [...rows.value, { id: 2, user_id: 5, image } as ChatMessage]
    return true
  }
  const { sendPicture } = start()
  if (isThereAtOnce) reload.mockImplementationOnce(show)
  await sendPicture('album')
  expect(toast).toHaveBeenCalledTimes(warnings)
  if (isThereAtOnce) return
  if (messages === 1) reload.mockImplementationOnce(show)
  await sendPicture('album')
  expect(send).toHaveBeenCalledTimes(messages)
  // There is one upload even when the picture is sent twice: the lost address is used again.
  expect([toast.mock.calls.length, upload.mock.calls.length]).toEqual([warnings, 1])
})

it.each([
  ['again if the server recognises repeated requests', true, 2],
  ['only once if the server would repeat the message', false, 1],
])('a message about a gift without a reply is sent %s', async (_, isOnce, times) => {
  vi.useFakeTimers()
  storage.set('doesOnce', { im: isOnce })
  const send = vi.spyOn($API.chat, 'sendGift').mockRejectedValueOnce(undefined)
  send.mockResolvedValue(accepted)
  // Not awaited: a pause before a retry would not end until the fake clock moves.
  void start().sendGiftMessage({ gift_id: 1, gift_count: 2 })
  await vi.advanceTimersByTimeAsync(5000)
  vi.useRealTimers()
  // A repeated request must carry the same `requestId`. The second try is accepted, so the third
  // isn't needed.
  const ids = send.mock.calls.map(([{ requestId }]) => requestId)
  expect([ids.length, new Set(ids).size]).toEqual([times, 1])
})
