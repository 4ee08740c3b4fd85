import { describe, expect, it } from 'vitest'
import {
  type GameOverRes,
  type TakenSeat,
  TeamVotePhase as Phase,
  type TeamVoteStatus,
} from '../../../src/records'
import { createPlayer } from '../../accounts'
import type { Game } from './game'
import { isEvil } from './lineUp'
import { testLobby } from '../testLobby'

const following: Readonly<Record<number, readonly number[]>> = {
  [Phase.start]: [Phase.roleGrab],
  [Phase.roleGrab]: [Phase.roleDeal],
  [Phase.roleDeal]: [Phase.captainPicks],
  [Phase.captainPicks]: [Phase.speeches],
  [Phase.speeches]: [Phase.captainConfirms],
  [Phase.captainConfirms]: [Phase.teamVote],
  [Phase.teamVote]: [Phase.teamVoteResult],
  [Phase.teamVoteResult]: [Phase.missionCards, Phase.captainPicks, Phase.over],
  [Phase.missionCards]: [Phase.missionResult],
  [Phase.missionResult]: [
    Phase.captainPicks,
    Phase.goddessPick,
    Phase.beforeAssassination,
    Phase.over,
  ],
  [Phase.goddessPick]: [Phase.goddessResult],
  [Phase.goddessResult]: [Phase.captainPicks],
  [Phase.beforeAssassination]: [Phase.evilDiscussion],
  [Phase.evilDiscussion]: [Phase.assassinationPick],
  [Phase.assassinationPick]: [Phase.assassinationResult],
  [Phase.assassinationResult]: [Phase.over],
}

const isTaken = (seat: { isEmpty: 0 | 1 }): seat is TakenSeat => !seat.isEmpty

/** Plays a game with an idle player, an offline player and robots, while a spectator watches. */
const playGame = (players: number, seed: number) => {
  const { lobby, room, time, call, act, pass } = testLobby(seed)
  const [idle, gone, spectator] = [1, 2, 3].map(() => createPlayer({ coins: 100 }))
  const { gId } = room.table
  act(idle, 'join')
  act(gone, 'join')
  for (let i = 2; i < players; i++) call(idle, 'g/addrobot', { gId })
  act(gone, 'ready')
  act(spectator, 'spectate')
  expect(act(idle, 'start')).toBe(200)
  // After a minute of real time without polls, both players are offline. One poll brings the idle
  // player back. From then on, only the time in the game advances, so that nobody else goes offline
  // or returns.
  time.wall += 60_000
  call(idle, 'api/v1/game/status', { gameId: gId })

  const { table } = room
  const game = table.game as Game
  const viewers = [...table.sitters.map((sitter) => sitter.player), spectator]
  const secrets = viewers.map((player) => player.uId)
  const statusOf = (viewer: (typeof viewers)[number]) =>
    call<TeamVoteStatus>(viewer, 'api/v1/game/status', { gameId: gId })

  /** Whether a seat shows this viewer too much, or hides a public role or an evil partner's. */
  const isWrong = (viewerRole: number, { userGame }: TakenSeat) => {
    const { seqId, selfRole, showRole, attackData } = userGame!
    const real = game.roleOf(seqId)
    const isPublic = game.isOver || (game.phase >= Phase.evilDiscussion && isEvil(real))
    const isFriend = isEvil(real) && real !== 6
    const allowed =
      isPublic || !game.roles.size
        ? [real]
        : !isEvil(viewerRole) || viewerRole === 6
          ? [0, 10, 11]
          : [isFriend ? real : 0]
    const seesAttacks = attackData!.length > 0 && !isEvil(viewerRole)
    return selfRole !== 0 || !allowed.includes(showRole) || seesAttacks
  }

  const check = (viewer: (typeof viewers)[number]) => {
    const status = statusOf(viewer)
    const text = JSON.stringify(status)
    const { user } = status.userList
    const own = table.seatOf(viewer)
    const role = own === undefined ? 0 : game.roleOf(own)
    const others = user.filter(isTaken).filter(({ userGame }) => userGame!.seqId !== own)
    const { showRoleResult, badRoleTips } = status.game.statusData
    expect({
      keys: secrets.filter((uId) => uId !== viewer.uId && text.includes(uId)),
      seats: user.length,
      oddSeats: user.filter((seat) => isTaken(seat) !== !!seat.userGame),
      offline: user.filter(isTaken).filter(({ userGame }) => userGame!.isOffline).length,
      wrong: others.filter((seat) => isWrong(role, seat)),
      isToldOfCheck: showRoleResult !== undefined,
      hasTip: !!badRoleTips,
    }).toEqual({
      keys: [],
      seats: 10,
      oddSeats: [],
      offline: 1,
      wrong: [],
      isToldOfCheck: game.phase === Phase.goddessResult && own === game.goddess,
      hasTip: game.phase === Phase.missionCards && isEvil(role),
    })
  }

  let [phase, since] = [game.phase, time.game]
  const start = time.game
  while (!game.isOver) {
    pass(1)
    expect(time.game - start, 'a game ends').toBeLessThan(3 * 3_600_000)
    if (game.phase === phase) continue
    expect(following[phase]).toContain(game.phase)
    expect(time.game - since, `length of ${phase}`).toBeGreaterThanOrEqual(3000)
    ;[phase, since] = [game.phase, time.game]
    for (const viewer of viewers) if (viewer !== gone) check(viewer)
  }
  expect([idle, gone, spectator].map(({ record }) => record.userAsset.coinNum)).toEqual([
    100, 100, 100,
  ])
  return { lobby, game, table, room, viewers, statusOf, call }
}

describe('whole games', () => {
  const endings = new Set<number>()
  it.each([5, 6, 7, 8, 9, 10])('with %i players end, and keep secret roles secret', (players) => {
    for (let seed = 1; seed <= 4; seed++) {
      const { game, table, room, viewers, statusOf, call } = playGame(players, seed * 97 + players)
      endings.add(game.outcome!.ending)
      for (const viewer of viewers) {
        expect(statusOf(viewer).nextGId).toBe(room.table.gId)
        const result = call<GameOverRes>(viewer, 'api/v1/game/overdata', { gameId: table.gId })
        const seat = table.seatOf(viewer)
        const tips = statusOf(viewer).guideList.guide.map(({ gmsg_id }) => gmsg_id)
        expect(tips.join()).toMatch(seat === undefined ? /^$/ : /^(3,)?2,1$/)
        expect(result.user.userGame!.seqId).toBe(seat ?? -1)
        expect(result.bolSelfEvil).toBe(seat !== undefined && isEvil(game.roleOf(seat)) ? 1 : 0)
        expect(result.niceUser!.userNum + result.badUser!.userNum).toBe(players)
      }
    }
  })

  it('end in each of the three ways that robots can reach', () => {
    expect([...endings].sort()).toEqual([2, 3, 5])
  })
})
