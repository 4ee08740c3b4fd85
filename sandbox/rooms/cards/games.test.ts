/*
 * Plays card games through requests like those of clients, in a lobby with a seed and a clock that
 * the tests move with `pass`. One test runs whole games in which no person moves and compares
 * status, messages and result; the others make single requests and check which are refused. A
 * refused move returns its code, such as 500, while an accepted one returns undefined. `startGame`
 * prepares the table for all of them: a person in seat 0, robots in the seats after it, and a
 * spectator.
 */
import { describe, expect, it } from 'vitest'
import {
  CardGamePhase as Phase,
  type CardGameStatus,
  type GameOverRes,
  MessageType,
  type TakenSeat,
} from '../../../src/records'
import { createPlayer } from '../../accounts'
import type { Player } from '../../world'
import { testLobby } from '../testLobby'
import { cards } from '.'

const statusPath = 'api/v1/morvantigame/status'

/**
 * Phases that may come next. The test looks once a second and the shortest phase lasts 4 seconds,
 * so no phase can be missed.
 */
const following: Readonly<Record<number, readonly number[]>> = {
  [Phase.start]: [Phase.luckyCard],
  [Phase.luckyCard]: [Phase.deal],
  [Phase.deal]: [Phase.play],
  [Phase.play]: [Phase.challenge],
  [Phase.challenge]: [Phase.challengeResult],
  [Phase.challengeResult]: [Phase.trigger],
  [Phase.trigger]: [Phase.shot],
  [Phase.shot]: [Phase.luckyCard, Phase.over],
}

/** Starts a game with a real player, robots, and a spectator. */
const startGame = (players: number, seed: number) => {
  const stage = testLobby(seed, [cards])
  const { room, act, call } = stage
  const [idle, spectator] = [createPlayer(), createPlayer()]
  const { table } = room
  act(idle, 'join')
  for (let i = 1; i < players; i++) call(idle, 'g/addrobot', { gId: table.gId })
  act(spectator, 'spectate')
  expect(act(idle, 'start')).toBe(200)
  const statusOf = (viewer: Player) =>
    call<CardGameStatus>(viewer, statusPath, { gameId: table.gId })
  return { ...stage, idle, spectator, table, statusOf }
}

const taken = ({ userList }: CardGameStatus) =>
  userList.user.filter((seat): seat is TakenSeat => !seat.isEmpty)

describe('whole games', () => {
  it.each([2, 3, 4])('with %i players end, and nobody sees the cards of others', (players) => {
    for (let seed = 1; seed <= 5; seed++) {
      const { table, room, time, pass, call, statusOf, ...people } = startGame(players, seed * 31)
      const { idle, spectator } = people
      const start = time.game
      let phase: number = Phase.start
      while (phase !== Phase.over) {
        pass(1)
        // One hour of game time in milliseconds; a game that never ended would otherwise loop
        // forever.
        expect(time.game - start, 'a game ends').toBeLessThan(3_600_000)
        const status = statusOf(idle)
        for (const { isSelf, userGame } of [...taken(status), ...taken(statusOf(spectator))]) {
          // `every` is true for an empty hand, so a hand without cards counts as open for
          // everyone. The expectation below allows for this with its second condition.
          const isOpen = userGame!.userCards!.every((card) => card !== '')
          expect(isOpen, 'nobody sees the cards of others').toBe(
            isSelf === 1 || !userGame!.userCards!.length,
          )
        }
        if (status.game.status === phase) continue
        expect(following[phase]).toContain(status.game.status)
        phase = status.game.status
      }
      const { nextGId, msgList } = statusOf(spectator)
      expect(nextGId).toBe(room.table.gId)

      const ask = (player: Player) =>
        call<GameOverRes>(player, 'api/v1/morvantigame/overdata', { gameId: table.gId })
      const ranking = ask(idle).allUser!.user as TakenSeat[]
      // The result of a challenge is posted in two phases, so each fatal shot appears twice.
      // Messages come newest first: if seat 2 was shot before seat 0, the list is 0, 0, 2, 2, the
      // set leaves 0, 2, and with survivor 1 the ranking is 1, 0, 2.
      const shots = msgList.msg.filter(({ mType, isDie }) => mType === 34 && isDie)
      const out = [...new Set(shots.map(({ failSeqId }) => failSeqId))]
      expect(ranking.slice(1).map(({ userGame }) => userGame!.seqId)).toEqual(out)
      expect(ranking.map(({ userGame }) => userGame!.isDie)).toEqual(
        ranking.map((_, place) => (place ? 1 : 0)),
      )
      expect(ask(idle).bolSelfRank).toBe(ranking[0].isSelf)
      expect(ask(spectator)).toMatchObject({ bolSelfRank: 0, addExperience: 0 })
    }
  })
})

it('only the player whose turn it is can move, and only by the rules', () => {
  const { idle, spectator, table, room, statusOf, pass, call } = startGame(2, 5)
  const robot = room.table.players[1].player
  const produce = (player: Player, codes: string) =>
    call(player, 'g/produce', { gId: table.gId, cards: codes })
  const question = (player: Player) => call(player, 'g/question', { gId: table.gId })
  while (statusOf(idle).game.status !== Phase.play) pass(1)
  const { videoSeqId } = statusOf(idle).game.statusData
  // The person has seat 0 and the robot seat 1, so the seat number itself tells who begins.
  const [first, second] = videoSeqId ? [robot, idle] : [idle, robot]
  const hand = (player: Player) => statusOf(player).user.userGame!.userCards!
  // The test can read the robot's cards, too, because it can request the robot's status.
  expect(question(first)).toBe(500)
  expect(produce(second, hand(second)[0])).toBe(500)
  expect(produce(spectator, 'K')).toBe(500)
  expect(produce(first, hand(first).slice(0, 4).join())).toBe(500)
  // The deck has just two jokers, so no hand can contain three.
  expect(produce(first, 'Joker,Joker,Joker')).toBe(500)
  // Empty text splits into one empty card code, which is in no hand.
  expect(produce(first, '')).toBe(500)
  const played = hand(first).slice(0, 3)
  expect(produce(first, played.join())).toBeUndefined()
  expect(hand(first)).toHaveLength(2)
  expect(statusOf(second).game.statusData).toEqual({
    videoSeqId: 1 - videoSeqId,
    lastProduceCount: 3,
  })

  expect(question(second)).toBeUndefined()
  const { game, msgList } = statusOf(idle)
  expect(game.status).toBe(Phase.challenge)
  const [reveal, challenge] = msgList.msg
  expect(reveal).toMatchObject({ mType: MessageType.challengeReveal, produce: played })
  expect(challenge).toMatchObject({ lanchSeqId: 1 - videoSeqId, acceptSeqId: videoSeqId })
  // The challenge phase lasts 6 seconds; its end posts the result that is read below.
  pass(6)
  const isTrue = played.every((card) => [game.curRoundLuckCard, 'Joker'].includes(card))
  expect(statusOf(idle).msgList.msg[0]).toMatchObject({
    questionResult: isTrue ? 2 : 1,
    failSeqId: isTrue ? 1 - videoSeqId : videoSeqId,
  })
})

it('the only player with cards left must challenge', () => {
  const { idle, table, room, statusOf, pass, call } = startGame(2, 8)
  const players = room.table.players.map(({ player }) => player)
  while (statusOf(idle).game.status !== Phase.play) pass(1)
  const turn = () => statusOf(idle).game.statusData.videoSeqId
  const play = (count: number) => {
    const player = players[turn()]
    const codes = statusOf(player).user.userGame!.userCards!.slice(0, count).join()
    return call(player, 'g/produce', { gId: table.gId, cards: codes })
  }
  // Hands have five cards: the first player plays 3 and later 2 and has none left, while the
  // second plays 1 and keeps 4.
  for (const count of [3, 1, 2]) expect(play(count)).toBeUndefined()
  expect(play(1)).toBe(500)
  // Either the robot reacts or the person's time runs out, and both moves must be a challenge.
  while (statusOf(idle).game.status === Phase.play) pass(1)
  expect(statusOf(idle).game.status).toBe(Phase.challenge)
})

it('during a game, the host can remove spectators, but no players', () => {
  const { idle, spectator, table, act, room, statusOf } = startGame(3, 2)
  const idOf = ({ record }: Player) => record.userBase.tolvaneId
  const robot = room.table.players[1].player
  // The host asks here, so the refusal comes from the robot's part in the running game.
  expect(act(idle, 'kickout', { yUId: idOf(robot) })).toBe(500)
  expect(act(spectator, 'kickout', { yUId: idOf(idle) })).toBe(500)
  expect(act(idle, 'kickout', { yUId: idOf(spectator) })).toBe(200)
  expect(table.isRunning).toBe(true)
  expect(statusOf(spectator)).toBe(440)
})
