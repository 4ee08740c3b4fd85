import { expect, it } from 'vitest'
import { type TeamVoteStatus, TeamVotePhase as Phase } from '../../../src/records'
import { createPlayer } from '../../accounts'
import { Game } from '../teamVote/game'
import { testLobby } from '../testLobby'
import { faceToFace } from '.'

/** Starts a game with two real players and three robots, and plays until the first discussion. */
const talk = (seed: number) => {
  const { room, call, act, pass } = testLobby(seed, [faceToFace])
  const people = [createPlayer(), createPlayer()]
  const { table } = room
  const { gId } = table
  for (const player of people) act(player, 'join')
  for (let i = 0; i < 3; i++) room.addBot()
  act(people[1], 'ready')
  act(people[0], 'start')
  const game = table.game as Game
  const passUntil = (phase: number) => {
    let seconds = 0
    for (; game.phase !== phase && !game.isOver; seconds++) pass(1)
    return seconds
  }
  passUntil(Phase.speeches)
  return {
    game,
    people,
    passUntil,
    end: (seat: number, call_: string) => call(people[seat], call_, { gId }),
    call,
    gId,
  }
}

it('only the captain can end the discussion', () => {
  // Use the first seed with which a real player is the first captain.
  const { game, people, end, call, gId, passUntil } = [1, 2, 3, 4, 5, 6, 7, 8]
    .map(talk)
    .find(({ game }) => game.captain < 2)!
  const status = call<TeamVoteStatus>(people[0], faceToFace.statusPath, { gameId: gId })
  expect(status.game.statusData.videoSeqId).toBeUndefined()
  expect(end(1 - game.captain, 'g/overteamdis')).toBe(500)
  expect(end(game.captain, 'g/overbaddis')).toBe(500)
  expect(end(game.captain, 'g/overteamdis')).toBeUndefined()
  expect(passUntil(Phase.captainConfirms)).toBeLessThanOrEqual(3)
  // The captain may repeat the request, because the first reply may have been lost.
  expect(end(game.captain, 'g/overteamdis')).toBeUndefined()
})

it('a robot captain leaves real players time to talk', () => {
  const { passUntil } = [1, 2, 3, 4, 5, 6, 7, 8].map(talk).find(({ game }) => game.captain > 1)!
  expect(passUntil(Phase.captainConfirms)).toBeGreaterThan(115)
})
