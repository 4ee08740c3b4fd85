/*
 * Checks sending in the conversation that `useTalk` returns, with the real store and mocked
 * requests. Each test starts in game 7 with conversation 6 selected. A test writes into the draft
 * and sends it, then plays the server by settling `post` or by writing rows into the store, as a
 * push would.
 */
import { createPinia, setActivePinia } from 'pinia'
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { effectScope, nextTick } from 'vue'
import { $API } from '@/api'
import type { ChatMessage } from '@/records'
import { useGame } from '@/store'
import { useTalk } from './useTalk'

vi.mock('@/kit', async (original) => ({ ...(await original<object>()), toast: () => {} }))

const accepted = { code: 200, message: '', data: undefined }
const post = vi.spyOn($API.chat, 'sendGameChatMessage')
const scope = effectScope()
let talk: ReturnType<typeof useTalk>
const row = (receiver_id: number) => ({ receiver_id, talk_type: 1, name: '', unread_num: 0 })
const send = (text: string) => {
  talk.draft.value.text = text
  return talk.send()
}

beforeEach(async () => {
  setActivePinia(createPinia())
  useGame().setGameId(7)
  // A conversation with a stored list, even an empty one, is not requested when selected. It also
  // makes the newest known id 0 instead of `Infinity`, so a row with id 4 can count as the sent
  // message.
  for (const key of [6, 8]) useGame().setLocalChatDataSon({ key, data: [] })
  post.mockReset().mockResolvedValue(accepted)
  talk = scope.run(useTalk)!
  await talk.select(row(6))
})
afterEach(() => void vi.useRealTimers())

it.each([
  ["sends the spy's information", 7, 1],
  ["doesn't send the spy's information in the next game", 8, 0],
])('%s', async (_, gameId, lines) => {
  vi.spyOn($API.game, 'ostravelGetSpyContent').mockImplementation(async () => {
    // Changes the game while the request is under way. 7 is the game that is already open, so the
    // content is still wanted; with 8 it must be dropped.
    useGame().setGameId(gameId)
    return { error: { errno: 200, errmsg: '', usermsg: '' }, strContent: '3号是恶魔' }
  })
  await talk.sendSpyContent()
  expect(post).toHaveBeenCalledTimes(lines)
})

it('counts a message as sent when it appears in the conversation, even without a reply', async () => {
  const game = useGame()
  game.$patch({ gameSelf: { userBase: { tolvaneId: 9 } } } as never)
  const line = { id: 4, user_id: 9, content: '3号是恶魔' } as ChatMessage
  game.setLocalChatDataSon({ key: 6, data: [line] })
  // This reply never comes, so only a new row in the conversation can finish the send.
  post.mockReturnValue(new Promise(() => {}))
  const heard = vi.fn()
  void send('3号是恶魔').then(heard)
  // Neither row may count: id 4 was there before sending, and id 5 is from player 8.
  const others = [line, { ...line, id: 5, user_id: 8 }]
  game.setLocalChatDataSon({ key: 6, data: others })
  await nextTick()
  expect(heard).not.toHaveBeenCalled()
  game.setLocalChatDataSon({ key: 6, data: [...others, { ...line, id: 6 }] })
  await vi.waitFor(() => expect(heard).toHaveBeenCalled())
  expect(talk.draft.value.text).toBe('')
})

it.each([
  ['loads a sent message that is not pushed', false, 1],
  ['loads nothing if the sent message is pushed', true, 0],
])('%s', async (_, isPushed, requests) => {
  vi.useFakeTimers()
  // Advance the clock: at time 0, the app refuses to send, as if it had just sent a message.
  vi.advanceTimersByTime(1)
  const game = useGame()
  game.$patch({ gameSelf: { userBase: { tolvaneId: 9 } } } as never)
  const rows = [{ id: 4, user_id: 9, content: '3号是恶魔' } as ChatMessage]
  // Calls from an earlier case must not count, as the second case expects 0.
  const read = vi.spyOn($API.chat, 'getGameChatRecords').mockClear()
  read.mockResolvedValue({ ...accepted, data: { rows } as never })
  await send('3号是恶魔')
  if (isPushed) game.setLocalChatDataSon({ key: 6, data: rows })
  // The wait has to outlast `pushTimeout`, after which `sendMessage` requests the rows if the
  // message is still missing.
  await vi.advanceTimersByTimeAsync(1500)
  expect([game.localChatData[6], read.mock.calls.length]).toEqual([rows, requests])
})

it('after a lost reply, the text is back in the input until the message appears', async () => {
  useGame().$patch({ gameSelf: { userBase: { tolvaneId: 9 } } } as never)
  post.mockRejectedValue(undefined)
  await send('3号是恶魔')
  expect(talk.draft.value.text).toBe('3号是恶魔')
  // The second of two quick taps sends nothing.
  await talk.send()
  // `sentAt` changes only after a successful send, so the interval check lets this tap through.
  // The draft's `onTap` has to stop it.
  expect(post).toHaveBeenCalledTimes(1)
  const line = { id: 4, user_id: 9, content: '3号是恶魔' } as ChatMessage
  useGame().setLocalChatDataSon({ key: 6, data: [line] })
  await nextTick()
  expect(talk.draft.value.text).toBe('')
})

it('never shows a draft or a refused message in the input of another conversation', async () => {
  let refuse = () => {}
  post.mockReturnValue(
    new Promise((answer) => (refuse = () => answer({ ...accepted, code: 400 }))) as never,
  )
  const shown = () => talk.draft.value.text
  const sent = send('3号是恶魔')
  expect(shown()).toBe('')
  talk.draft.value.text = '4号'
  await talk.select(row(8))
  // The refused text goes back to the draft that `send` took before waiting, that of conversation
  // 6, although 8 is open now.
  refuse()
  await sent
  expect(shown()).toBe('')
  useGame().setGameId(8)
  await talk.select(row(6))
  expect(shown()).toBe('')
  // Back at the key "7 6", the text typed meanwhile comes first; the refused one appears once the
  // input is empty.
  useGame().setGameId(7)
  expect(shown()).toBe('4号')
  talk.draft.value.text = ''
  expect(shown()).toBe('3号是恶魔')
})

it("sends the next message even if the phone's clock was set back", async () => {
  vi.useFakeTimers()
  // Advance the clock: at time 0, the app refuses to send, as if it had just sent a message.
  vi.advanceTimersByTime(1)
  await send('3号是恶魔')
  vi.advanceTimersByTime(1100)
  // `performance.now()` has advanced by 1100 ms, more than the 1000 required. A difference of
  // `Date.now()` values would be negative here and block the message.
  vi.setSystemTime(0)
  await send('4号也是')
  expect(post).toHaveBeenCalledTimes(2)
})
