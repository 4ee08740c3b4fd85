/*
 * Drives the input in its two kinds, `chatInput` and `danmuInput`, from typing to what the field
 * holds after the reply. A message that is refused or lost returns to the field, unless the room
 * shows that it arrived after all. A quick second tap mustn't send a returned message, but two
 * messages typed quickly must both go out.
 */
import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, expect, test, vi } from 'vitest'
import { nextTick } from 'vue'
import { $API } from '@/api'
import { handlePurchase } from '@/payment/purchase'
import { mountPanel } from '@/room/testPanel'
import { useGame } from '@/store'
import MessageInput from './MessageInput.vue'

vi.mock('@/payment/purchase', () => ({ handlePurchase: vi.fn() }))

const accepted = { error: { errno: 200, errmsg: '', usermsg: '' } }
const field = () => document.querySelector('input')!

const write = async (text: string) => {
  field().value = text
  field().dispatchEvent(new Event('input'))
  field().form!.dispatchEvent(new Event('submit'))
  await vi.waitFor(() => expect(handlePurchase).toHaveBeenCalled())
  await nextTick()
}

beforeEach(async () => {
  setActivePinia(createPinia())
  vi.mocked(handlePurchase).mockReset()
  vi.spyOn($API.game, 'sendDanMu').mockReset().mockResolvedValue(accepted)
  vi.spyOn($API.user, 'getUserInfo').mockRejectedValue(undefined)
  const { panel } = mountPanel(MessageInput, { kind: 'danmuInput' })
  await (panel as InstanceType<typeof MessageInput>).changeAllShow()
})

test('an accepted message leaves the field empty', async () => {
  vi.mocked(handlePurchase).mockReturnValue(true)
  await write('你好')
  expect(field().value).toBe('')
})

test('a refused message returns to the field, and is sent again when the player agrees to pay', async () => {
  // The first answer refuses and every later one accepts, so the retry succeeds.
  vi.mocked(handlePurchase).mockReturnValueOnce(false).mockReturnValue(true)
  await write('你好')
  expect(field().value).toBe('你好')
  await vi.mocked(handlePurchase).mock.calls[0][1].retry!()
  const lines = vi.mocked($API.game.sendDanMu).mock.calls.map(([{ content }]) => content)
  expect(lines).toEqual(['你好', '你好'])
  await nextTick()
  expect(field().value).toBe('')
})

test("a double tap doesn't send a lost message that returns to the field between the taps", async () => {
  const lines: unknown[] = []
  // Each request replaces `lose`, so calling it loses the newest one.
  let lose = () => {}
  vi.mocked($API.game.sendDanMu).mockImplementation(({ content }) => {
    lines.push(content)
    return new Promise((_, reject) => (lose = () => reject(new Error('lost'))))
  })
  const type = (text: string) => {
    field().value = text
    field().dispatchEvent(new Event('input'))
  }
  const tap = () => field().form!.dispatchEvent(new Event('submit'))
  type('甲')
  tap()
  // The second message occupies the field when the first is lost, so 甲 can return only after 乙 has
  // gone out.
  type('乙')
  await vi.waitFor(() => lose())
  // After this wait the tap that sent 甲 no longer counts, so the next one starts a new double tap.
  await new Promise((resolve) => setTimeout(resolve, 500))
  tap()
  await vi.waitFor(() => expect(field().value).toBe('甲'))
  // This second tap of the pair finds 甲 in the field, which the player hasn't chosen to send
  // again.
  tap()
  await nextTick()
  expect(lines).toEqual(['甲', '乙'])
})

test('two short messages that are written quickly are both sent', () => {
  // No await stands between the two, so both go out before any reply can be handled.
  for (const line of ['1', '2']) {
    field().value = line
    field().dispatchEvent(new Event('input'))
    field().form!.dispatchEvent(new Event('submit'))
  }
  const lines = vi.mocked($API.game.sendDanMu).mock.calls.map(([{ content }]) => content)
  expect(lines).toEqual(['1', '2'])
})

/**
 * Both samples match the player set up below by name, and the chat line also by seat 2. Each row
 * adds the id that makes it new or old.
 */
const chat = { mType: 11, content: '你好', publicSeqId: 2, publicName: '我' }
const barrage = { mType: 4, content: '你好', danName: '我' }

// The newest known id is 7, so 8 is new. Id 6 is old although `lastMsgId` is 5, because
// `Math.max(5, 7)` in `newestOf` gives 7. The host's row passes an empty `userGame`, so
// `isOwnLine` compares with `hostSeat` instead of a seat number.
test.each([
  ['chatInput', 'arrives in the log', { ...chat, mId: 8 }, ''],
  ['chatInput', 'is from another player', { ...chat, mId: 8, publicSeqId: 3 }, '你好'],
  ['chatInput', 'was sent earlier', { ...chat, mId: 6 }, '你好'],
  ['chatInput', 'arrives from a host without a seat', { ...chat, mId: 8, publicSeqId: 15 }, '', {}],
  ['danmuInput', 'arrives as a bullet comment', { ...barrage, mId: 8 }, ''],
  ['danmuInput', 'is from another player', { ...barrage, mId: 8, danName: '你' }, '你好'],
  ['danmuInput', 'was sent earlier', { ...barrage, mId: 6 }, '你好'],
] as const)(
  '%s: the reply is lost, and the same text %s',
  async (kind, _, line, left, userGame = { seqId: 2 }) => {
    const game = useGame()
    const seat = { userBase: { nickName: '我' }, userGame }
    game.$patch({ gameStatus: 1000, gameSelf: seat, lastMsgId: 5, pushedMsgIds: [7] } as never)
    game.setProcessBList([{ mType: 1, mId: 7, content: '天亮了' }])
    // The line reaches the room first and the failure follows, as when only the reply is lost.
    const lose = async () => {
      if (kind === 'danmuInput') game.pushWaitDanMuList(line as never)
      else game.setProcessBList([...game.processBList, line])
      throw new Error('lost')
    }
    vi.spyOn($API.game, 'sendProcess').mockImplementation(lose)
    vi.mocked($API.game.sendDanMu).mockImplementation(lose)
    const { panel } = mountPanel(MessageInput, { kind })
    await (panel as InstanceType<typeof MessageInput>).changeAllShow()
    field().value = '你好'
    field().dispatchEvent(new Event('input'))
    field().form!.dispatchEvent(new Event('submit'))
    await new Promise((resolve) => setTimeout(resolve))
    expect(field().value).toBe(left)
  },
)

test('a message that arrives after its reply was lost can be sent once more', async () => {
  vi.mocked(handlePurchase).mockReturnValue(true)
  const game = useGame()
  const seat = { userBase: { nickName: '我' }, userGame: { seqId: 2 } }
  game.$patch({ gameStatus: 1000, gameSelf: seat } as never)
  const post = vi.spyOn($API.game, 'sendProcess').mockReset().mockResolvedValue(accepted)
  // The single rejection is used up first, so the first send is lost and the second accepted.
  post.mockRejectedValueOnce(new Error('lost'))
  const { panel } = mountPanel(MessageInput, { kind: 'chatInput' })
  await (panel as InstanceType<typeof MessageInput>).changeAllShow()
  field().value = '好'
  field().dispatchEvent(new Event('input'))
  field().form!.dispatchEvent(new Event('submit'))
  await vi.waitFor(() => expect(field().value).toBe('好'))
  // Wait until the next tap no longer counts as part of a double tap.
  await new Promise((resolve) => setTimeout(resolve, 500))
  // The lost message turns up late with the same text, which has to empty the field without a new
  // tap.
  game.setProcessBList([{ ...chat, content: '好', mId: 8 }])
  await nextTick()
  expect(field().value).toBe('')
  await write('好')
  // A new id marks the second 好 as a message of its own, not a repeat of the one that arrived.
  const [first, second] = post.mock.calls.map(([{ requestId }]) => requestId)
  expect(second).not.toBe(first)
})
