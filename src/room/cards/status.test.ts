/*
 * Feeds replies of the card room to `gameCSBack` and reads the outcome from the store. `poll`
 * fills a complete reply with defaults, and a test passes only what differs, so several calls in
 * one test act like successive polls of the same game. The store is new for each test, and its
 * game id matches the one in the default reply.
 */
import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, describe, expect, it, vi } from 'vitest'
import { $API } from '@/api'
import type {
  CardGame,
  CardGameStatus,
  CardGameStatusData,
  GameMessage,
  SeatUser,
  Sent,
} from '@/records'
import { useGame } from '@/store'
import { gameCSBack } from './status'

const taken = (seqId: number, flags: object = {}) =>
  ({ isSelf: 0, isEmpty: 0, isHost: 0, userBase: {}, userGame: { seqId }, ...flags }) as SeatUser
const free = { isSelf: 0, isEmpty: 1, isHost: 0, userBase: {} } as const

interface Changes {
  readonly phase?: number
  readonly game?: Partial<CardGame>
  readonly data?: Partial<CardGameStatusData>
  readonly seats?: readonly SeatUser[]
  /** Messages in the status, oldest first. */
  readonly messages?: readonly Sent<GameMessage>[]
  readonly status?: Partial<CardGameStatus>
}

/**
 * Overrides are spread last, so they win over the defaults. `messages` come oldest first and are
 * reversed for the reply, while the last of them provides `lastMId`. Without messages, that id is
 * 0.
 */
const poll = ({ phase = 5000, game, data, seats = [], messages = [], status }: Changes = {}) =>
  gameCSBack({
    code: 200,
    message: '',
    data: {
      lastMId: messages.at(-1)?.mId ?? 0,
      bolSpectator: 0,
      spectatorNum: 0,
      nextGId: 0,
      zroom: { zId: 1, gId: 7, zType: 3, type: 0, name: '', num: 0, lockSeats: [] },
      game: {
        gId: 7,
        status: phase,
        round: 2,
        serverTime: 0,
        overTime: 0,
        curRoundLuckCard: 'K',
        statusData: { lastProduceCount: 2, videoSeqId: 1, ...data },
        ...game,
      },
      user: taken(0, { isSelf: 1 }),
      userList: { userNum: seats.length, user: seats },
      msgList: { msgNum: messages.length, msg: [...messages].reverse() },
      ...status,
    },
  })

/**
 * Seat numbers at the places around the table; undefined stands for a place without a player.
 */
const seatsShown = () => useGame().gameUserList.user.map(({ userGame }) => userGame?.seqId)

beforeEach(() => {
  localStorage.clear()
  setActivePinia(createPinia())
  useGame().setGameId(7)
})

describe('the three places around the table', () => {
  const self = taken(1, { isSelf: 1 })
  // With four players, seat 1 is the player's own, which leaves 0, 2 and 3. The spectator's room
  // has four seats, enough to leave out the host: the guests 2 and 3 come first, then the free
  // seat, which has no number.
  it.each([
    ['four players', 0, [taken(0), self, taken(2), taken(3)], [0, 2, 3]],
    ['two players', 0, [taken(0), self], [0, undefined, undefined]],
    [
      'a spectator, who sees the host in front',
      1,
      [taken(0, { isHost: 1 }), free, taken(2), taken(3)],
      [2, 3, undefined],
    ],
  ])('show %s', (_, bolSpectator, seats, expected) => {
    poll({ seats, status: { bolSpectator: bolSpectator as 0 | 1 } })
    expect(seatsShown()).toEqual(expected)
    expect(useGame().gameUserSList.user).toHaveLength(seats.length)
  })
})

it('shows whose turn it is, and the time left', () => {
  const game = useGame()
  // The server's clock may differ from the phone's: the countdown must not use the phone's clock.
  const times = { serverTime: 1000, overTime: 1009.6 }
  poll({ phase: 4000, game: times })
  // Seats count from 0, so the default `videoSeqId` 1 is shown as player 2. The time left is
  // 1009.6 - 1000 = 9.6, rounded down to 9.
  expect([game.tipB, game.voteCountDownTime, game.isStart]).toEqual(['2号玩家出牌', 9, true])
  poll({ phase: 4000, game: times, data: { videoSeqId: 0 } })
  expect(game.tipB).toBe('轮到你出牌')
})

it('shows the newest message about a challenge, even if it was sent before the player entered', () => {
  const game = useGame()
  const challenge = { mId: 1, mType: 31, content: '', lanchSeqId: '1', acceptSeqId: 0 } as const
  const reveal = { mId: 2, mType: 32, content: '', produce: ['Q'] }
  poll({ messages: [challenge, reveal] })
  // The seat sent as '1' must become a number: adding 1 to the string would give '11' instead of
  // 2.
  expect([game.queryListMsg, game.tipB]).toEqual([{ ...challenge, lanchSeqId: 1 }, '2号质疑1号'])
  // The first status brings old messages, so their reveal isn't queued.
  expect(game.waitQueryList).toEqual([])

  const record = { mId: 3, mType: 34, content: '', failSeqId: 1 }
  poll({ messages: [challenge, reveal, record, { ...reveal, mId: 4 }] })
  // The record replaces the stored message but has no text of its own, so the tip of the challenge
  // stays.
  expect([game.queryListMsg, game.tipB]).toEqual([record, '2号质疑1号'])
  // Messages 1 and 2 are repeated in this status; only the reveal with the new id 4 is queued.
  expect(game.waitQueryList).toEqual([{ ...reveal, mId: 4 }])
})

it.each([
  [4000, []],
  [5000, [3]],
])(
  'after a sleep until phase %i of a later round, the phone shows the reveals %j',
  (phase, shown) => {
    poll({ phase: 4000 })
    const reveals = [1, 2, 3].map((mId) => ({ mId, mType: 32, content: '', produce: ['Q'] }))
    // The reveals are queued before the change from round 2 to 4 clears the queue. In phase 4000
    // the new round is still being played, so none can belong to it; in phase 5000 the last one,
    // 3, is put back.
    poll({ phase, game: { round: 4 }, messages: reveals })
    expect(useGame().waitQueryList.map(({ mId }) => mId)).toEqual(shown)
  },
)

it('loads the ranking once, and only when the id of the next game is known', async () => {
  const result = { gameResult: 1, addExperience: 0, medalCompleteList: [{ id: 3 }] }
  const ask = vi
    .spyOn($API.gameH, 'overdata')
    .mockResolvedValue({ code: 200, message: '', data: result as never })
  poll({ phase: 8000 })
  expect(ask).not.toHaveBeenCalled()
  // The default `nextGId` of 0 means that the next game isn't known yet. The repeated status must
  // not ask again.
  poll({ phase: 8000, status: { nextGId: 8 } })
  poll({ phase: 8000, status: { nextGId: 8 } })
  await vi.waitFor(() => expect(useGame().gameOverRes).toEqual(result))
  // The ranking is that of the finished game 7, not of the next game 8.
  expect(ask.mock.calls).toEqual([[expect.objectContaining({ gameId: 7 })]])
  expect(useGame().waitMedalArr).toEqual([{ id: 3 }])
})
