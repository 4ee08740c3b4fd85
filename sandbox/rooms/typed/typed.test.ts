/*
 * Plays typed games through the test lobby and checks messages, the timing of discussions, who may
 * write and robots' replies. `start` seats one real player and five robots and returns helpers
 * that act for that player. Time moves only through `pass` and `passUntil`.
 */
import { expect, it } from 'vitest'
import {
  type GameMessage,
  MessageType,
  type TeamVoteStatus,
  TeamVotePhase as Phase,
} from '../../../src/records'
import { createPlayer } from '../../accounts'
import { testLobby } from '../testLobby'
import { typed } from '.'
import type { TypedGame } from './game'

/** Starts a game with one real player and five robots. */
const start = (seed = 1) => {
  const { room, call, act, pass } = testLobby(seed, [typed])
  const player = createPlayer()
  const { table } = room
  const { gId } = table
  // Joining before the robots gives the player seat 0, which the tests below rely on.
  act(player, 'join')
  for (let i = 0; i < 5; i++) room.addBot()
  act(player, 'start')
  const game = table.game as TypedGame
  const status = () => call<TeamVoteStatus>(player, typed.statusPath, { gameId: gId })
  const lines = () => status().msgList.msg.filter(({ mType }) => mType === MessageType.publicChat)
  return {
    player,
    game,
    pass,
    status,
    lines,
    // Sends seat 3 on purpose or not, the value has no effect: the handler takes the seat from the
    // player, and the first test expects 0.
    write: (content: string) => call(player, 'g/spublic', { gId, content, publicSeqId: 3 }),
    endSpeech: () => call(player, 'g/overspeech', { gId }),
    passUntil(phase: number) {
      // Also stops when the game ends, so a test whose phase may be skipped has to check `isOver`
      // afterwards.
      while (game.phase !== phase && !game.isOver) pass(1)
    },
  }
}

it('messages show the name and seat of their sender; empty and long ones are refused', () => {
  const { player, write, lines } = start()
  expect(write(' ')).toBe(500)
  expect(write('字'.repeat(41))).toBe(500)
  // An accepted message has no reply, hence `undefined`; refusals come back as their code. The
  // markup must be kept as plain text.
  expect(write('<b>我是好人</b>')).toBeUndefined()
  expect(lines()).toEqual([
    expect.objectContaining({
      publicSeqId: 0,
      publicName: player.record.userBase.nickName,
      content: '<b>我是好人</b>',
    }),
  ])
})

it('a discussion ends when all players have ended their part; robots write before that', () => {
  const { game, status, endSpeech, lines, pass, passUntil } = start()
  passUntil(Phase.speeches)
  const left = () => status().game.overTime - status().game.serverTime
  // Six speakers at 30 seconds each. The first request takes off 30 seconds, and the second
  // changes nothing because the seat has already finished.
  expect(left()).toBe(180)
  expect(endSpeech()).toBeUndefined()
  expect(left()).toBe(150)
  expect(endSpeech()).toBeUndefined()
  expect(left()).toBe(150)
  expect(status().user.userGame).toMatchObject({ overSpeech: 1, badOverSpeech: 0 })
  // Five robots need at most 4 seconds each, 20 in all, so 25 seconds cover their turns.
  pass(25)
  expect(game.phase).toBeGreaterThan(Phase.speeches)
  expect(new Set(lines().map((line: GameMessage) => line.publicSeqId)).size).toBe(5)
  // The player may repeat the request, because the first reply may have been lost.
  expect(endSpeech()).toBeUndefined()
})

it('a player who writes nothing keeps the full time', () => {
  const { game, passUntil, pass, status } = start()
  passUntil(Phase.speeches)
  // Robots before the player need at most 20 seconds, and the player's own turn lasts 30, so seat
  // 0 holds the turn now wherever it comes in the order.
  pass(28)
  expect(status().game.statusData.videoSeqId).toBe(0)
  passUntil(Phase.captainConfirms)
  expect(game.finished.has(0)).toBe(false)
})

it('only evil players can write in the discussion before the assassination', () => {
  const outcomes = new Set<unknown>()
  // The seed decides the player's camp, so seeds are tried until both an accepted and a refused
  // message have been seen.
  for (let seed = 1; seed < 30 && outcomes.size < 2; seed++) {
    const { game, passUntil, write } = start(seed)
    passUntil(Phase.evilDiscussion)
    // Some games finish without this discussion and prove nothing here.
    if (game.isOver) continue
    const answer = write('我觉得是2号')
    expect(answer).toBe(game.isEvil(0) ? undefined : 500)
    outcomes.add(answer)
  }
  expect(outcomes.size).toBe(2)
})

it('a robot whose number is mentioned replies once', () => {
  const { write, lines, pass } = start()
  // Seat 4 is shown as 5. Replies take two to five seconds, so the first `pass` covers the answer
  // and the second would reveal another one.
  write('5号为什么不说话？5号？')
  pass(6)
  pass(6)
  expect(lines().filter(({ publicSeqId }) => publicSeqId === 4)).toHaveLength(1)
})
