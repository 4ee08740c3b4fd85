/*
 * Tests the Lancelot rules on three levels: the pure functions for sides and sight, single phases
 * of a running game, and whole games among robots. `gameAt` takes a room with one real player to a
 * wanted phase, after which a test may change the game's fields directly to set up a rare
 * situation. Seeds are passed to the test lobby, so a scenario can be chosen by number.
 */
import { describe, expect, it } from 'vitest'
import {
  type GameOverRes,
  TeamVotePhase as Phase,
  TeamVoteRole as Role,
  type TeamVoteStatus,
} from '../../../src/records'
import { createPlayer } from '../../accounts'
import { testLobby } from '../testLobby'
import { drawSwaps, isEvilIn, lineUp, seenAtLancelotDeal } from './camps'
import type { LancelotGame } from './game'
import { lancelot } from './index'

it('the Lancelots change sides before the drawn missions', () => {
  const sides = (role: number) =>
    [1, 2, 3, 4, 5].map((round) => isEvilIn(role, round, [0, 1, 0, 0, 1]))
  // Swaps are counted up to and including the current mission: round 2 has seen one, so the sides
  // are reversed, and round 5 has seen two, so they are back.
  expect(sides(Role.goodLancelot)).toEqual([false, true, true, true, false])
  expect(sides(Role.evilLancelot)).toEqual([true, false, false, false, true])
  // The first entry is skipped because no swap is drawn for the first mission; two of the other
  // four have one.
  expect(drawSwaps(Math.random).slice(1).filter(Boolean)).toHaveLength(2)
})

it('only Merlin, Morgana and the boss see the evil Lancelot, who sees nobody', () => {
  const all = lineUp(10)
  // Dropping falsy values leaves the recognised roles, because `Role.hidden` is falsy.
  const see = (viewer: number) =>
    all.map((role) => seenAtLancelotDeal(viewer, role)).filter(Boolean)
  const viewers = all.filter((viewer) => seenAtLancelotDeal(viewer, Role.evilLancelot))
  expect(viewers.sort()).toEqual([Role.merlin, Role.boss, Role.morgana])
  expect(see(Role.evilLancelot)).toEqual([])
  // Three equal numbers mean that Merlin learns who is evil, but not which role each one has.
  expect(see(Role.merlin)).toEqual([10, 10, 10])
})

/** Starts a game with one real player and robots, and passes time until `phase`. */
const gameAt = (phase: number, seed = 1) => {
  const stage = testLobby(seed, [lancelot])
  const { room, act, call, pass } = stage
  const person = createPlayer({ coins: 100 })
  const { gId } = room.table
  const size = (max: number) =>
    call(person, 'z/changeroomrole', {
      zId: room.zId,
      roleConfig: JSON.stringify({ max, roleData: {} }),
    })
  act(person, 'join')
  // Five is below the minimum of 8. Eight is accepted even with empty `roleData`, as the type
  // supplies its own.
  expect([size(5), size(8)]).toEqual([500, undefined])
  // With a robot every 2 seconds, seven need about 14: the start is refused after 12 seconds and
  // works after 17.
  for (let i = 0; i < 12; i++) pass(1)
  expect(act(person, 'start')).toBe(500)
  for (let i = 0; i < 5; i++) pass(1)
  expect(act(person, 'start')).toBe(200)
  const game = room.table.game as LancelotGame
  const until = (phase: number) => {
    for (let i = 0; game.phase !== phase; i++) {
      // Fails the test instead of looping on if the game ends or never reaches the phase.
      if (i > 5000 || game.isOver) throw new Error(`no phase ${phase}`)
      pass(1)
    }
  }
  until(phase)
  const status = () => call<TeamVoteStatus>(person, lancelot.statusPath, { gameId: gId })
  return { ...stage, person, game, gId, until, status }
}

describe('the sword', () => {
  it('is given to a team member by the captain, and turns over one mission card', () => {
    const { game, until, status } = gameAt(Phase.swordGive)
    const { captain } = game
    const [member, other] = game.receivers
    const play = (seat: number, name: string, target?: number) => {
      try {
        game.play(seat, { do: name, seat: target } as never)
        return true
      } catch {
        return false
      }
    }
    const outsider = game.seats.find((seat) => !game.team.includes(seat))!
    // In order: a member who isn't captain, the captain as receiver, and somebody outside the team
    // are refused. The fourth call gives the sword, the fifth repeats it harmlessly, and the sixth
    // comes too late to name another member.
    expect([
      play(member, 'swordsubmit', other),
      play(captain, 'swordsubmit', captain),
      play(captain, 'swordsubmit', outsider),
      play(captain, 'swordsubmit', member),
      play(captain, 'swordsubmit', member),
      play(captain, 'swordsubmit', other),
    ]).toEqual([false, false, false, true, true, false])
    expect(status().userList.user[member].userGame!.isSwordHolder).toBe(1)
    expect(status().game.announce).toContain('号队长')

    until(Phase.missionCards)
    // Every card is set to success, bypassing the rule for Lancelots, so the single failure in the
    // result can only come from the sword.
    for (const seat of game.team) game.cards.set(seat, true)
    until(Phase.swordCut)
    const holder = game.holder!
    const [target] = game.targets
    // Someone without the sword can't use it, and the holder can't turn over their own card. After
    // the accepted cut, cancelling would change the decision and is refused.
    expect([
      play(game.targets[1], 'swordcut', target),
      play(holder, 'swordcut', holder),
      play(holder, 'swordcut', target),
      play(holder, 'swordcancel'),
    ]).toEqual([false, false, true, false])
    until(Phase.missionResult)
    expect(status().game.taskResult['1']).toMatchObject({
      isSuccess: 2,
      failAgainstCount: 1,
      swordCutSeqId: target,
    })
  })
})

it('a Lancelot can only play the card of the current side, even if time runs out', () => {
  const { game, until } = gameAt(Phase.missionCards)
  const evil = game.seats.find((seat) => game.roleOf(seat) === Role.evilLancelot)!
  const good = game.seats.find((seat) => game.roleOf(seat) === Role.goodLancelot)!
  const [third] = game.seats.filter((seat) => game.roleOf(seat) === Role.servant)
  game.team = [evil, good, third]
  // The holder must be set by hand to someone in the new team, because the sword phase that
  // follows waits for that seat.
  game.holder = third
  const play = (seat: number, vote: boolean) => () =>
    game.play(seat, { do: 'tkvote', vote } as never)
  expect(play(evil, true)).toThrow('坏兰无法投好票')
  expect(play(good, false)).toThrow('好兰无法投坏票')
  // Neither Lancelot has a card yet, so ending the phase fills in the forced ones.
  game.skipPhase()
  expect([evil, good].map((seat) => game.cards.get(seat))).toEqual([false, true])
  until(Phase.missionResult)
})

it("Morgana's assassination attempt decides, and is listed first even if she chose nobody", () => {
  const { game } = gameAt(Phase.captainPicks)
  while (game.phase !== Phase.assassinationPick) {
    // Counting each mission as a success, whatever its cards, leads the game to the assassination.
    if (game.phase === Phase.missionResult) game.mission.isSuccess = true
    game.skipPhase()
  }
  const seatOf = (role: number) => game.seats.find((seat) => game.roleOf(seat) === role)!
  // Only the boss's attempt remains, and it names the right player. It still fails, because
  // Morgana decides; her empty attempt is put first with 100 points against 10.
  game.attempts.clear()
  game.attempts.set(seatOf(Role.boss), { target: seatOf(Role.merlin), isLocked: true })
  game.skipPhase()
  expect(game.assassinationResult).toMatchObject({
    isMerlin: false,
    marks: [
      { launchAttackRoleId: Role.morgana, acceptAttackSeqId: '', attackPoint: 100 },
      { launchAttackRoleId: Role.boss, attackPoint: 10 },
    ],
  })
})

describe('whole games', () => {
  it.each([8, 9, 10])('with %i players end, and the result lists the evil ones', (players) => {
    for (let seed = 1; seed <= 4; seed++) {
      // Multiplying by 31 gives each combination its own seed, such as 39 for seed 1 with 8
      // players.
      const { lobby, call, pass } = testLobby(seed * 31 + players, [lancelot])
      const room = lobby.open({ zType: 1, gameType: 1, max: players, residents: players })
      const watcher = createPlayer({ coins: 0 })
      const { table } = room
      lobby.enter(watcher, room, 'spectate')
      while (!table.game?.isOver) pass(1)
      const game = table.game as LancelotGame
      const result = call<GameOverRes>(watcher, lancelot.resultPath, { gameId: table.gId })
      for (const { userGame } of result.badUser!.user) {
        const role = userGame!.selfRole
        // The side is taken at the final round, so a good Lancelot who has been turned belongs in
        // this list.
        expect(isEvilIn(role, game.round, game.swaps)).toBe(true)
      }
      // A swap turns both Lancelots, so exactly one is evil at any time and the total stays fixed;
      // with ten players, Oberon is the fourth.
      expect(result.badUser!.userNum).toBe(players === 10 ? 4 : 3)
    }
  })
})
