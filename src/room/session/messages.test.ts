/*
 * Feeds server-style replies to the message handlers and checks what lands in the store: gift,
 * bullet comment and card queues, and the game log. `showNewMessages` stands for a poll,
 * `showPushedMessages` for a push. The read position (`lastMsgId`, `pushedMsgIds`, `onceMsg`,
 * `ignoresPushes`) stays in the store between the calls of a case, so their order decides which
 * messages count as new. A case whose first reply should be shown sets `onceMsg` to false or sends
 * an empty reply first.
 */
import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, describe, expect, it } from 'vitest'
import {
  type BarrageMessage,
  type GameMessage,
  type GiftMessage,
  type MessageReply,
  received,
  type Sent,
} from '@/records'
import { takeChallenges } from '@/room/cards/challenges'
import { useGame } from '@/store'
import { clearGame } from './clearAllStatus'
import { showGift } from './giftItem'
import {
  applyLog,
  createLastMessagesHandler,
  showNewMessages,
  showPushedMessages,
} from './messages'

const portrait = (isSelf: 0 | 1 = 0) => ({ isSelf, userBase: { cdnPortraitUrl: 'face.png' } })

/**
 * By default a plain banner: `picUrl` is set, but `receivedGift` passes it on only if `isSvga` and
 * `isFull` are both 1.
 */
const gift = (mId: number, changes: Partial<Sent<GiftMessage>> = {}): Sent<GiftMessage> => ({
  mId,
  mType: 3,
  content: '小明 送给 小红',
  user: portrait(),
  yuser: portrait(),
  giftId: 7,
  name: '玫瑰',
  giftCount: 1,
  picThumb: 'rose.png',
  isSvga: 0,
  isFull: 0,
  picIndex: '/gift/rose.svga',
  picUrl: 'https://cdn/rose.svga',
  ...changes,
})

/**
 * `mType` is a string on purpose: `ofKind` compares with `===`, so the line is found only after
 * `received` has converted it.
 */
const line = (mId: number): Sent<BarrageMessage> => ({
  mId,
  mType: '4',
  content: '你好',
  danName: '小明',
  danPortrait: 'face.png',
  user: portrait(),
})

/** Returns the messages as servers send them: the newest first. */
const reply = <Message extends Sent<GameMessage>>(
  messages: readonly Message[],
  lastMId = messages.at(-1)?.mId ?? 0,
) => ({
  msgList: { msgNum: messages.length, msg: [...messages].reverse() },
  lastMId,
})

const shownGifts = () => useGame().waitGiftList.map(({ mId }) => mId)
const shownLines = () => useGame().waitDanMuList.map(({ mId }) => mId)

beforeEach(() => {
  localStorage.clear()
  setActivePinia(createPinia())
})

describe('gifts and bullet comments', () => {
  it('shows no messages of the first reply, but all later ones, the oldest first', () => {
    const game = useGame()
    // Pushes are ignored before the first reply: they may contain old messages.
    showPushedMessages(reply([gift(1), line(2)]))
    showNewMessages(reply([gift(1), line(2), gift(3, { isSvga: 1, isFull: 1 })]))
    expect([game.waitGiftList, game.waitFullSvgaGiftList, game.waitDanMuList]).toEqual([[], [], []])

    // The first reply queued nothing but moved `lastMsgId` to 3, so 1 and 2 are filtered out here
    // and 4 to 6 remain.
    showNewMessages(reply([gift(1), line(2), gift(4), gift(5), line(6)]))
    expect([shownGifts(), shownLines()]).toEqual([[4, 5], [6]])
  })

  it('shows the first messages of a room that had none', () => {
    // An empty reply with a numeric `lastMId` still counts as the first one: `onceMsg` becomes
    // false while `lastMsgId` stays 0.
    showNewMessages(reply([], 0))
    showNewMessages(reply([gift(1), gift(2)]))
    expect(shownGifts()).toEqual([1, 2])
  })

  it('shows each message once, also comments that arrive after a newer, pushed gift', () => {
    showNewMessages(reply([], 0))
    showPushedMessages(reply([gift(2)]))
    showPushedMessages(reply([gift(2)]))
    showNewMessages(reply([line(1)]))
    showNewMessages(reply([line(1), gift(2), line(3)]))
    showPushedMessages(reply([gift(2)]))
    expect([shownGifts(), shownLines()]).toEqual([[2], [1, 3]])
  })

  it('shows all messages of the next game', () => {
    showNewMessages(reply([line(80)]))
    // Ids start again at 1 in the next game; with `lastMsgId` still at 80, both lines would be
    // filtered out.
    clearGame()
    showNewMessages(reply([line(1), line(2)]))
    expect(shownLines()).toEqual([1, 2])
  })

  it('shows a late gift of the last game once, and still all messages of the next game', () => {
    showNewMessages(reply([], 0))
    // Must come before `clearGame`, because the handler keeps a copy of the old read position. It
    // also blocks pushes until the next poll; otherwise gift 2 would be queued by the push and
    // again by the handler.
    const showLastMessages = createLastMessagesHandler()
    clearGame()
    showPushedMessages(reply([gift(2)]))
    showLastMessages(reply([gift(2)]))
    showNewMessages(reply([line(1)]))
    showPushedMessages(reply([line(2)]))
    expect([shownGifts(), shownLines()]).toEqual([[2], [1, 2]])
  })

  it('ignores a reply without messages, and then shows only new ones', () => {
    const game = useGame()
    showNewMessages(reply([gift(1), gift(2)]))
    // A string has no `lastMId`, so the handler returns before it changes the read position.
    showNewMessages('ping' as never)
    expect(game.lastMsgId).toBe(2)
    showNewMessages(reply([gift(1), gift(2), gift(3)]))
    expect(shownGifts()).toEqual([3])
  })

  it('skips only gifts without sender or receiver', () => {
    useGame().setOnceMsg(false)
    showNewMessages(reply([gift(1, { yuser: undefined }), gift(2)]))
    expect(shownGifts()).toEqual([2])
  })

  it("skips the player's own gifts in pushes, and in replies if `skipsOwnGifts` is set", () => {
    useGame().setOnceMsg(false)
    showNewMessages(reply([gift(1, { user: portrait(1) }), gift(2)]), { skipsOwnGifts: true })
    showNewMessages(reply([gift(3, { user: portrait(1) })]))
    expect(shownGifts()).toEqual([2, 3])
    showPushedMessages(reply([gift(4, { user: portrait(1) }), gift(5)]))
    expect(shownGifts()).toEqual([2, 3, 5])
  })

  // Without labels, words 1 and 3 are taken, so the second row yields "送给" as receiver. With
  // labels, a text of four words joins the first two and takes the last as receiver.
  it.each([
    ['小明 送给 小红', false, '小明', '小红'],
    ['[观众] 小明 送给 小红', false, '[观众]', '送给'],
    ['[观众] 小明 送给 小红', true, '[观众]小明', '小红'],
    ['小明 送给 小红', true, '小明', '小红'],
  ])('finds sender and receiver in "%s" (labels: %s)', (content, hasLabels, fromUser, toUser) => {
    useGame().setOnceMsg(false)
    showNewMessages(reply([gift(1, { content })]), { hasLabels })
    expect(useGame().waitGiftList[0]).toMatchObject({ fromUser, toUser })
  })

  it('adds a full-screen gift to both queues, with the URL of its animation', () => {
    const game = useGame()
    game.setOnceMsg(false)
    // Gift 2 has `isSvga` as a string, so its `isFull` becomes 0 and it gets only a banner.
    showNewMessages(
      reply([gift(1, { isSvga: 1, isFull: '1' }), gift(2, { isSvga: '1', isFull: 1 })]),
    )
    expect(game.waitSvgaGiftList).toEqual(game.waitFullSvgaGiftList)
    expect(game.waitFullSvgaGiftList).toMatchObject([{ mId: 1, picUrl: 'https://cdn/rose.svga' }])
    expect(game.waitGiftList).toMatchObject([{ mId: 2, giftIndex: '/gift/rose.svga' }])
  })

  it("limits the queue of full-screen gifts, but always adds the player's own", () => {
    const game = useGame()
    game.setOnceMsg(false)
    const crowd = Array.from({ length: 30 }, (_, index) =>
      gift(1 + index, { isSvga: 1, isFull: 1 }),
    )
    showNewMessages(reply(crowd))
    // The first animation isn't counted as waiting, so 1 + 10 fit; the banners have no limit.
    expect([game.waitSvgaGiftList.length, game.waitFullSvgaGiftList.length]).toEqual([30, 11])
    const own = { ...game.waitSvgaGiftList[0], mId: 0 }
    showGift(own)
    expect(game.waitFullSvgaGiftList.at(-1)).toBe(own)
  })

  it('queues revealed cards only in the card game', () => {
    const game = useGame()
    game.setOnceMsg(false)
    const reveal = { mId: 1, mType: 32, content: '', produce: ['Q'] }
    showNewMessages(reply([reveal]))
    expect(game.waitQueryList).toEqual([])
    // The first call moved `lastMsgId` to 1; without this reset the same message would be filtered
    // out as seen.
    game.setLastMsgId(0)
    showNewMessages(reply([reveal]), {}, takeChallenges)
    expect(game.waitQueryList).toEqual([reveal])
  })
})

it('adds each entry to the game log once, even if there are gifts between them', () => {
  const game = useGame()
  const entry = (mId: number, mType: number) => ({ mId, mType, content: `${mId}` })
  const takeLog = (sent: Sent<MessageReply>) => applyLog(received<MessageReply>(sent))
  takeLog(reply([entry(1, 1), gift(2), entry(3, 11)]))
  takeLog(reply([entry(1, 1), gift(2), entry(3, 11), entry(4, 12), gift(5)]))
  takeLog(reply([entry(1, 1), gift(2), entry(3, 11), entry(4, 12), gift(5)]))
  expect(game.processBList.map(({ mId }) => mId)).toEqual([1, 3, 4])
  // Gifts move the log's position too: the last entry is 4, but the newest message seen is 5.
  expect(game.lastProcessBId).toBe(5)
})
