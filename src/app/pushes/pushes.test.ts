/*
 * Sends frames through `applyPush` and checks what the handlers leave in the stores. Each test
 * begins with new stores, a signed-in player whose `tolvaneId` is 5, and spies on the chat
 * requests, whose replies the tests choose. Handlers start requests without anyone awaiting them,
 * so tests call `settle` or move a fake clock before they look at the results.
 */
import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, describe, expect, it, vi } from 'vitest'
import { $API } from '@/api'
import { storage } from '@/kit'
import type { ChatMessage } from '@/records'
import { catchUpTalks } from '@/room/storyteller/talks/talks'
import { useDialogue, useGame, useUser } from '@/store'
import type { WebSocketClient } from '@/server/webSocket'
import { applyPush } from '.'

/**
 * Only `send` is needed: the last test reads from it what a handler has requested.
 */
const socket = { send: vi.fn() } as Partial<WebSocketClient> as WebSocketClient
const push = (event: string, content: unknown, code: number | undefined = 200) =>
  applyPush({ event, content, code }, socket)

const row = (id: number, text = '') => ({ id, text }) as unknown as ChatMessage
const answer = (data: unknown) => ({ code: 200, message: '', data: data as never })
/**
 * A timer fires after the promise callbacks that are already queued, so replies that are ready
 * have been applied by then.
 */
const settle = () => new Promise((resolve) => setTimeout(resolve))

const fetchList = vi.spyOn($API.chat, 'serveGetTalkList')
const fetchRows = vi.spyOn($API.chat, 'getGameChatRecords')
const markRead = vi.spyOn($API.chat, 'setGameChatRead')

beforeEach(() => {
  vi.clearAllMocks()
  setActivePinia(createPinia())
  storage.clear()
  storage.set('uid', 'me')
  storage.set('userInfo', { userBase: { tolvaneId: 5 } } as never)
  fetchList.mockResolvedValue(answer([{ unread_num: '2' }, { unread_num: 1 }]))
  markRead.mockResolvedValue(answer(null))
})

describe('private chat', () => {
  it('stores one message or several, and reloads the list at once, but not for each push', async () => {
    vi.useFakeTimers()
    const dialogue = useDialogue()
    // The own id 5 comes as text here and as a number in the next push; both must match.
    push('event_talk', { sender_id: 6, receiver_id: '5', data: row(2) }, undefined)
    expect(dialogue.chatList).toEqual([row(2)])
    push('event_talk', { sender_id: 5, receiver_id: 6, data: [row(3), row(4)] })
    expect(dialogue.chatList).toEqual([row(3), row(4)])
    // The first push has requested the list at once. The second push falls into the 1900 ms
    // without a request of its own, and leads to one more within the next five seconds: two
    // requests for two pushes.
    await vi.advanceTimersByTimeAsync(1900)
    expect([dialogue.records.length, fetchList.mock.calls.length]).toEqual([2, 1])
    await vi.advanceTimersByTimeAsync(5000)
    expect(fetchList).toHaveBeenCalledTimes(2)
    vi.useRealTimers()
  })

  it("ignores other players' conversations", () => {
    push('event_talk', { sender_id: 6, receiver_id: 7, data: row(2) })
    expect(useDialogue().chatList).toEqual([])
  })
})

it.each([
  [2, 'LoginNoticeConetntTwo'],
  [3, 'LoginNoticeConetntTwo'],
  [6, 'LoginNoticeConetntOne'],
] as const)('a sign-in notice of type %i waits in %s', (notice_type, field) => {
  const notices = [{ notice_type, notice_data: {} }]
  // Neither a failed push nor a "ping" may touch the store, so the field is still empty before the
  // valid push.
  push('LoginNotice', notices, 500)
  push('LoginNotice', 'ping')
  expect(useUser()[field]).toEqual([])
  push('LoginNotice', notices)
  expect(useUser()[field]).toEqual(notices)
})

it('queues prizes and medals once, and ignores those without an id', () => {
  // The prize without an id is left out, and prize 1 is queued once although it is pushed twice.
  push('BonusNotice', [{ bonus_title: 'broken' }, { id: 1 }])
  push('BonusNotice', [{ id: 1 }])
  push('RegBonusNotice', [{ id: 2 }])
  // The event decides `rType`, as the content doesn't have it: "win" for `BonusNotice`, "reg" for
  // `RegBonusNotice`.
  expect(useUser().winningPrizesList).toEqual([
    { id: 1, rType: 'win' },
    { id: 2, rType: 'reg' },
  ])
  // A single object isn't an array and is ignored. Of the four entries in the next push, one has
  // no id and one is a repeat, which leaves 1 and 2.
  push('MedalNotice', { id: 1 })
  push('MedalNotice', [{ desc: 'broken' }, { id: 1 }, { id: 1 }, { id: 2 }], undefined)
  expect(useGame().waitMedalArr).toEqual([{ id: 1 }, { id: 2 }])
})

it('any push can end the play time of a minor', () => {
  // The limit is read from the frame before a handler is looked up, so even a heartbeat can carry
  // it.
  applyPush({ event: 'heartbeat', code: 200, young_limit: '0' }, socket)
  expect(useDialogue()).toMatchObject({ young: false, chenmiShow: true })
})

it.each([
  ['TolvaneGameOverResponse', '1', ['/static/static1/audio/good_success.mp3']],
  ['TolvaneGameOverResponse', 0, ['/static/static1/audio/bad_success.mp3']],
  ['TolvaneGameOverResponse', 2, []],
  ['OstravelGameOverResponse', 1, []],
])('%s with result %s plays %j', (event, gameResult, sounds) => {
  vi.useFakeTimers()
  push(event, { gameResult, medalCompleteList: [{ id: 4 }] })
  // Lets timers of up to a second run before the queue of sounds is read.
  vi.advanceTimersByTime(1001)
  vi.useRealTimers()
  const game = useGame()
  expect(game.waitPlayAudio.map(({ src }) => src)).toEqual(sounds)
  // The server may send the result as text: "1" must be stored as the number 1.
  expect(game.gameOverRes?.gameResult).toBe(Number(gameResult))
  expect(game.waitMedalArr).toEqual([{ id: 4 }])
})

describe('in-game chat', () => {
  // By default, player 6 writes to the own player 5. A message of type 1 belongs to the
  // conversation with the other player, whoever sent it; one of type 2 belongs to its receiver,
  // such as 90.
  const message = (id: number, sender_id = 6, talk_type = 1, receiver_id = 5) => ({
    talk_type,
    sender_id,
    receiver_id,
    data: row(id),
  })
  beforeEach(() => {
    useGame().setGameSelf({ userBase: { tolvaneId: 5 } } as never)
    useGame().setGameChatPlayerList([
      { receiver_id: 6, talk_type: 1, name: '', unread_num: 0 },
      { receiver_id: 90, talk_type: 2, name: '', unread_num: 1 },
    ])
  })

  it('loads an unopened conversation, and keeps messages that arrive before the reply', async () => {
    // The first reply is slow and lacks row 3, which is pushed in the meantime; the second reply
    // has all three rows. Whichever is applied last, row 3 must stay and no row may appear twice.
    fetchRows
      .mockImplementationOnce(async () => {
        await settle()
        return answer({ rows: [row(1), row(2)] })
      })
      .mockResolvedValueOnce(answer({ rows: [row(1), row(2), row(3)] }))
    push('event_game_talk', message(2))
    push('event_game_talk', message(3))
    await settle()
    await settle()
    const ids = useGame().localChatData[6].map(({ id }) => id)
    expect(ids).toEqual([1, 2, 3])
  })

  it('counts unread messages, and marks the open conversation as read', async () => {
    const game = useGame()
    // With a list in place, even an empty one, a conversation counts as opened, and pushed rows
    // are added to it.
    game.setLocalChatDataSon({ key: 6, data: [] })
    game.setLocalChatDataSon({ key: 90, data: [] })
    push('event_game_talk', message(1))
    push('event_game_talk', message(2, 6, 2, 90))
    push('event_game_talk', message(3, 5, 1, 6))
    // Message 1 raises conversation 6 from 0 to 1, and message 2 raises conversation 90 from 1 to
    // 2. Message 3 is the player's own and counts for neither.
    expect(game.gameChatPlayerList.map(({ unread_num }) => unread_num)).toEqual([1, 2])
    // Conversation 6 is open from here on, so message 4 causes one request to mark it as read and
    // one scroll. The earlier messages caused none.
    game.setCurrentReceiverId('6')
    push('event_game_talk', message(4))
    await settle()
    expect(markRead).toHaveBeenCalledTimes(1)
    expect(game.gameChatScrollNum).toBe(1)
    expect(game.localChatData[6].map(({ id }) => id)).toEqual([1, 3, 4])
  })

  it('loads missing messages after a time without a connection', async () => {
    const game = useGame()
    game.setLocalChatDataSon({ key: 6, data: [row(1)] })
    game.setLocalChatDataSon({ key: 90, data: [row(2)] })
    game.setCurrentReceiverId('6')
    const list = [
      { receiver_id: 6, talk_type: 1, name: '', unread_num: 1 },
      { receiver_id: 90, talk_type: 2, name: '', unread_num: 3 },
    ]
    const fetchList = vi.spyOn($API.chat, 'getGameChatList').mockResolvedValue(answer(list))
    fetchRows.mockResolvedValue(answer({ rows: [row(1), row(4)] }))
    await catchUpTalks()
    // The list reports one unread message for conversation 6, but that one is open and so shows 0.
    // Conversation 90 takes over the reported 3.
    expect(game.gameChatPlayerList.map(({ unread_num }) => unread_num)).toEqual([0, 3])
    // Only the open conversation is loaded again. The rows of 90 are removed, as they may have
    // gaps; it counts as unopened until its rows are loaded anew.
    expect(game.localChatData).toEqual({ 6: [row(1), row(4)] })
    // Without new messages, the list must stay the same: otherwise the chat scrolls to its end.
    const messages = game.localChatData[6]
    await catchUpTalks()
    expect(game.localChatData[6]).toBe(messages)
    // The open conversation is marked as read even if the list doesn't load.
    fetchList.mockRejectedValueOnce(undefined)
    await catchUpTalks()
    // One request for each of the three calls of `catchUpTalks`, including the one whose list
    // failed to load.
    expect(markRead).toHaveBeenCalledTimes(3)

    // The loaded list may already count a message that is pushed a moment later.
    push('event_game_talk', message(5, 6, 2, 90))
    await settle()
    expect(game.gameChatPlayerList[1].unread_num).toBe(3)
  })
})

describe('late pushes and replies of the last game', () => {
  const message = { talk_type: 1, sender_id: 6, receiver_id: 5, data: row(1) }
  const talks = [{ receiver_id: 6, talk_type: 1, name: '', unread_num: 1 }]

  it('do not change the status of the present game', () => {
    const game = useGame()
    game.setGameId(8)
    game.setNewestStatus({ gId: 8, serverTime: 2 })
    for (const code of [200, 440]) {
      // The server time 3 is later than the stored 2, so only the id of the game can show that
      // this status is out of date.
      const status = { game: { gId: 7, status: 15000, serverTime: 3 } }
      push('OstravelGameStatusResponse', status, code)
    }
    expect(game).toMatchObject({
      newestStatus: { gId: 8, serverTime: 2 },
      gameStatus: '',
      bolKickOut: 0,
    })
  })

  it('add no message before the present game has begun', async () => {
    const game = useGame()
    const fetchTalks = vi.spyOn($API.chat, 'getGameChatList').mockResolvedValue(answer(talks))
    push('event_game_talk', message)
    await settle()
    // Before the start, a message is not stored, and it doesn't even cause a request for the list.
    expect([game.localChatData, fetchTalks.mock.calls.length]).toEqual([{}, 0])
    // The game has begun, but this phone hasn't loaded its conversations yet.
    game.setStart(true)
    push('event_game_talk', message)
    await settle()
    // The push makes the phone load the list. The unread number stays 1, as loaded: the pushed
    // message isn't counted on top of it.
    expect(game.gameChatPlayerList).toEqual(talks)
  })

  it('do not change conversations with the same players in the present game', async () => {
    const game = useGame()
    game.setGameId(7)
    game.setGameChatPlayerList(talks)
    game.setCurrentReceiverId('6')
    fetchRows.mockResolvedValue(answer({ rows: [row(1)] }))
    push('event_game_talk', message)
    // The game changes while the rows for game 7 are still on their way. Player 6 is in the list
    // of both games, so the conversation alone can't show that the reply is too late.
    game.setGameId(8)
    await settle()
    expect([game.localChatData, game.gameChatPlayerList]).toEqual([{}, talks])
  })
})

it('ignores a status that was pushed minutes ago', () => {
  const game = useGame()
  game.setGameId(8)
  game.setNewestStatus({ gId: 8, serverTime: 1000 })
  // The game is the right one, but the server time 700 is 300 behind the stored 1000. Both the
  // newest status and `gameStatus` must stay as they are.
  push('OstravelGameStatusResponse', { game: { gId: 8, status: 12000, serverTime: 700 } })
  expect(game).toMatchObject({ newestStatus: { serverTime: 1000 }, gameStatus: '' })
})

it('requests the votes of a pushed round over the same connection', () => {
  useGame().setGameId(7)
  useGame().setOnceGameChat(false)
  const game = { gId: 7, status: 12000, round: 2, statusData: {} }
  const zroom = { type: 0, num: 0, lockSeats: [] }
  const seats = { userNum: 0, user: [] }
  push('OstravelGameStatusResponse', { game, zroom, userList: seats, lastMId: 0 })
  // Handlers get the socket that delivered the push as their third argument, and the request for
  // the votes must go out through it. Only the last frame sent is checked.
  expect(JSON.parse(vi.mocked(socket.send).mock.lastCall![0])).toEqual({
    type: 'OstravelGameVoteDataRequest',
    event: 'OstravelGameVoteDataRequest',
    content: 'ping',
  })
})
