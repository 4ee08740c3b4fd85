import { beforeEach, expect, it, vi } from 'vitest'
import { shallowRef } from 'vue'
import { $API } from '@/api'
import type { ChatMessage } from '@/records'
import type { useConversation } from './useConversation'
import { useSending } from './useSending'

const toast = vi.hoisted(() => vi.fn())
vi.mock('@/kit', async (original) => ({ ...(await original<object>()), toast }))
vi.mock('@/account/profile', () => ({ ownProfile: () => ({ userBase: { tolvaneId: 5 } }) }))

const accepted = { code: 200, message: '', data: undefined }
const row = (id: number, content: string) => ({ id, user_id: 5, content }) as ChatMessage

const rows = shallowRef<readonly ChatMessage[]>([])
const reload = vi.fn(async () => true)
const start = () =>
  useSending({ receiver_id: 6, talk_type: 1, name: '' }, {
    rows,
    reload,
    expectPush: () => () => {},
  } as unknown as ReturnType<typeof useConversation>)

beforeEach(() => {
  vi.restoreAllMocks()
  rows.value = [row(1, '在吗')]
})

it('sends a text no second time when only its answer was lost', async () => {
  const send = vi.spyOn($API.chat, 'getSendUserChat').mockRejectedValueOnce(undefined)
  const { content, sendText } = start()
  content.value = '在吗'
  await sendText()
  expect(content.value).toBe('在吗')
  reload.mockImplementationOnce(async () => {
    rows.value = [...rows.value, row(2, '在吗')]
    return true
  })
  await sendText()
  expect(content.value).toBe('')
  expect(send).toHaveBeenCalledTimes(1)
})

it('sends it again when it has not arrived', async () => {
  const send = vi.spyOn($API.chat, 'getSendUserChat').mockRejectedValueOnce(undefined)
  send.mockResolvedValue(accepted)
  const { content, sendText } = start()
  content.value = '在吗'
  await sendText()
  await sendText()
  expect(send).toHaveBeenCalledTimes(2)
  expect(content.value).toBe('')
})

it('tells of a gift once, however often the answer is lost', async () => {
  vi.useFakeTimers()
  const send = vi.spyOn($API.chat, 'sendGift').mockRejectedValueOnce(undefined)
  send.mockResolvedValue(accepted)
  void start().tellGift({ gift_id: 1, gift_count: 2 })
  await vi.advanceTimersByTimeAsync(5000)
  vi.useRealTimers()
  const [first, second, ...others] = send.mock.calls.map(([{ requestId }]) => requestId)
  expect(first).toBeTruthy()
  expect([second, others]).toEqual([first, []])
})
