/*
 * Feeds statuses through `applyStoryteller` into a new store and checks what is stored, shown and
 * requested. Most tests call `poll` or `push` with a few changes to a default status, a day
 * discussion in round 2. The order of calls matters, because the effects depend on the phase and
 * round left by the previous status. Timers are fake, so banners, sounds and retries run only when
 * a test advances the time.
 */
import { createPinia, setActivePinia } from 'pinia'
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest'
import { $API } from '@/api'
import { storage } from '@/kit'
import {
  type EmptySeat,
  type GameMessage,
  received,
  type Sent,
  type StorytellerStatus,
  type StorytellerVoteRound,
  type TakenSeat,
} from '@/records'
import { useGame } from '@/store'
import { applyStoryteller, gameBSBack } from './status'
import { takeVotes } from './votes/votes'

const seat = (seqId: number, game: object = {}, isSelf = 0) =>
  ({ isSelf, isEmpty: 0, isHost: 0, userBase: {}, userGame: { seqId, ...game } }) as TakenSeat
const free: EmptySeat = { isSelf: 0, isEmpty: 1, isHost: 0, userBase: {} }

/**
 * `phase`, `round` and `msg` are shortcuts for nested fields; other fields replace those of the
 * default status as a whole.
 */
interface Changes extends Partial<Sent<StorytellerStatus>> {
  readonly phase?: number
  readonly round?: number
  readonly msg?: readonly GameMessage[]
}

/**
 * The data goes through `received` like a server reply, so tests can send numbers as strings, for
 * example '1' for `canVote`.
 */
const status = ({ phase = 7000, round = 2, msg = [], ...changes }: Changes = {}) =>
  received<StorytellerStatus>({
    lastMId: msg.length,
    bolSpectator: 0,
    spectatorNum: 0,
    nextGId: 0,
    zroom: { zId: 1, type: 0, num: 2, lockSeats: [] },
    game: { gId: 7, status: phase, round, serverTime: 0, overTime: 0, statusData: { phase } },
    user: seat(0, { canSpeak: 1, canVote: 1 }),
    userList: { userNum: 2, user: [seat(0), free, seat(2, { isOffline: 1 })] },
    storyPlayer: seat(15),
    msgList: { msgNum: msg.length, msg: [...msg].reverse() },
    ...changes,
  } as Sent<StorytellerStatus>)

const askForVotes = vi.fn()
const poll = (changes?: Changes) => applyStoryteller(status(changes), { askForVotes })
/**
 * Shares the mock with `poll`, so the count of vote requests covers both sources.
 */
const push = (changes?: Changes) => applyStoryteller(status(changes), { askForVotes, isPush: true })

const answer = (data: unknown) => ({ code: 200, message: '', data: data as never })
const fetchTalks = vi.spyOn($API.chat, 'getGameChatList')
const fetchResult = vi.spyOn($API.short, 'gameBO')

// Clearing the mocks forgets their calls but not their answers. The default answers are therefore
// set again, because some tests replace them. Game id 7 is the same as in the default status.
beforeEach(() => {
  vi.useFakeTimers()
  vi.clearAllMocks()
  setActivePinia(createPinia())
  storage.clear()
  useGame().setGameId(7)
  fetchTalks.mockResolvedValue(answer([{ receiver_id: 5 }]))
  fetchResult.mockResolvedValue(
    answer({ gameResult: '2', medalCompleteList: [{ id: 3 }] }) as never,
  )
})
afterEach(() => void vi.useRealTimers())

it('stores seats, rights and phase, and changes nothing if the same status arrives again', () => {
  const game = useGame()
  game.setUserTagUserList('1-4')
  poll({ bolSpectator: '1', zroom: { ...status().zroom, type: 1, lockSeats: [5] } })
  expect(game.gameUserList.user).toHaveLength(3)
  // The offline player has `seqId` 2; the number shown is one higher.
  expect(game.offlinePlayer).toMatchObject([{ num: 3 }])
  expect(game.userTagUserList[1]).toBe(0)
  expect([game.bolSpectator, game.isPrivate, game.lockSeats]).toEqual([true, true, [5]])
  expect([game.gameStatus, game.isStart, game.tipB]).toEqual([7000, true, '天亮了，开始自由讨论'])

  const changed = vi.fn()
  // With the sync flush, a change is reported at once. Otherwise the check right after `poll`
  // could pass before the report arrives.
  game.$subscribe(changed, { flush: 'sync' })
  poll({ bolSpectator: '1', zroom: { ...status().zroom, type: 1, lockSeats: [5] } })
  expect(changed).not.toHaveBeenCalled()
  poll({ spectatorNum: 1 })
  expect(changed).toHaveBeenCalled()
})

// Only the round differs, 4 instead of 2. Both are even and therefore days, so the round must
// count as a new phase.
it('shows the sun again when the same phase of another day begins', () => {
  poll()
  vi.advanceTimersByTime(3000)
  poll({ round: 4 })
  expect(useGame().isGameTime).toBe(true)
})

it.each([
  ['a muted player', { canSpeak: '0', canVote: 0 }, 0, [true, false]],
  ['a player who is no longer muted', { canSpeak: 1, canVote: '1' }, 0, [false, true]],
  ['the storyteller', { canSpeak: 0, canVote: 1 }, 1, [false, false]],
])('stores whether %s may speak and vote', (_, rights, isSelf, [isBanned, canVote]) => {
  // The storyteller is recognised by `isSelf` on `storyPlayer`. This outweighs the rights sent for
  // `user`: `canSpeak` 0 doesn't mute, and `canVote` 1 gives no vote.
  poll({ user: seat(0, rights), storyPlayer: seat(15, {}, isSelf) })
  expect(useGame()).toMatchObject({ isBanned, canVote, isStoryteller: isSelf === 1 })
})

// A discussion after a vote continues the same day, so no sun appears. The empty phase stands for
// a player who has just entered and sees no moon.
it.each([
  ['a day begins after the roles', 4000, 7000, 2, 'day', true],
  ['a vote ends', 12000, 7000, 2, 'day', false],
  ['a vote begins by day', 7000, 12000, 2, 'day', false],
  ['night falls', 7000, 14000, 3, 'night', true],
  ['the player enters at night', '', 14000, 3, 'night', false],
] as const)(
  'when %s (phase %s to %i, round %i), it is %s, and the sun or moon appears: %s',
  (_, from, to, round, time, banner) => {
    const game = useGame()
    game.setGameStatus(from)
    poll({ phase: to, round })
    expect([game.currentGameTime, game.isGameTime]).toEqual([time, banner])
    vi.advanceTimersByTime(3000)
    expect(game.isGameTime).toBe(false)
  },
)

// The moon would end at 3000 ms. The sun comes at 2000 ms and must last until 5000 ms, so it is
// still there at 4000 ms. If the old timer weren't cancelled, it would hide the sun at 3000 ms.
it('shows the sun for its full time, even if the storyteller ends the night at once', () => {
  poll()
  poll({ phase: 14000, round: 3 })
  vi.advanceTimersByTime(2000)
  poll({ round: 4 })
  vi.advanceTimersByTime(2000)
  expect([useGame().currentGameTime, useGame().isGameTime]).toEqual(['day', true])
})

describe('votes', () => {
  // The four requests are: the first poll, the poll and the push during the vote, and the first
  // poll after it. That last one works because the need for votes is checked before the new phase
  // is stored.
  it('are requested once after entering, with every status of a vote, and when it is over', () => {
    poll()
    poll()
    expect(askForVotes).toHaveBeenCalledTimes(1)
    poll({ phase: 12000 })
    push({ phase: 12000 })
    // The votes are requested once more when the vote is over.
    poll()
    poll()
    expect(askForVotes).toHaveBeenCalledTimes(4)
  })

  // In the current round 2, seat -1 and seat 12, which isn't in the list, clear the nominee. A
  // vote of round 1 leaves the choice untouched.
  it.each([
    [2, 2, 2],
    [2, -1, null],
    [2, 12, null],
    [1, 2, 'kept'],
  ])('of round %i on seat %i set the nominee to %s', (round, beVoteSeqId, nominee) => {
    const game = useGame()
    poll()
    game.setSelVotePlayer('kept' as never)
    const list = { voteTrue: [], voteFalse: [] }
    const history: StorytellerVoteRound[] = [{ round, voteData: [{ beVoteSeqId, list }] }]
    takeVotes(history)
    const expected = typeof nominee === 'number' ? game.gameUserList.user[nominee] : nominee
    expect(game.selVotePlayer).toEqual(expected)
  })
})

it('fetches the result of the finished game once, and plays its sound', async () => {
  const game = useGame()
  poll({ phase: 15000, nextGId: 8 })
  poll({ phase: 15000, nextGId: 8 })
  // The sound starts 1000 ms after the result is handled.
  await vi.advanceTimersByTimeAsync(1000)
  // The result belongs to the finished game 7, not to the next game 8.
  expect(fetchResult.mock.calls).toEqual([[expect.objectContaining({ gameId: 7 })]])
  expect(game.newGameId).toBe(8)
  expect(game.gameOverRes).toMatchObject({ gameResult: 2 })
  expect(game.gameCBgAudioArray[0].filePath).toBe('_doc/gamecMusic/good_success.mp3')
  expect(game.waitMedalArr).toEqual([{ id: 3 }])
})

it('requests the result also if the end of the game was pushed', async () => {
  push({ phase: 15000, nextGId: 8 })
  await vi.advanceTimersByTimeAsync(0)
  expect(useGame().newGameId).toBe(8)
  expect(useGame().gameOverRes).toMatchObject({ gameResult: 2 })
})

it('loads the conversations of the game once, and retries after a lost reply', async () => {
  const game = useGame()
  fetchTalks.mockRejectedValueOnce({ errMsg: 'request:fail' })
  poll({ phase: 4000 })
  // The retry isn't due yet after 1900 ms, but has happened by 2100 ms. The new answer must be set
  // in between.
  await vi.advanceTimersByTimeAsync(1900)
  expect(fetchTalks).toHaveBeenCalledTimes(1)
  // The name null means a free seat: skip it, because there is nobody to talk to.
  fetchTalks.mockResolvedValueOnce(answer([{ receiver_id: 5 }, { receiver_id: 6, name: null }]))
  await vi.advanceTimersByTimeAsync(200)
  // Night is a new phase, but the conversations are already loaded, so there is no third request.
  poll({ phase: 14000 })
  expect(fetchTalks).toHaveBeenCalledTimes(2)
  expect(game.gameChatPlayerList).toEqual([{ receiver_id: 5 }])
})

// An empty list is a valid answer, unlike a lost reply: 10 seconds are well beyond the retry
// delay.
it("doesn't load the conversations again if there are none", async () => {
  fetchTalks.mockResolvedValue(answer([]))
  poll({ phase: 4000 })
  await vi.advanceTimersByTimeAsync(10_000)
  expect(fetchTalks).toHaveBeenCalledTimes(1)
})

it.each([
  [440, 1],
  [441, 2],
  [500, 0],
])('code %i sets `bolKickOut` to %i', (code, state) => {
  // The data isn't a status, so the code alone must decide the state.
  gameBSBack({ code, message: '', data: 'ping' })
  expect(useGame().bolKickOut).toBe(state)
})
