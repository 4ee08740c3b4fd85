/*
 * Holds the course of the game as a table of phases. `enter` prepares the state, `waitsFor` tells
 * whose moves are outstanding, and `leave` replaces missing moves, logs the result and names the
 * next phase. Each mission loops through picking, speeches, confirming and voting until a team is
 * approved, then plays its cards. Three failed missions or a refused forced team end the game for
 * evil, while three successes lead to the assassination. State passes between phases through
 * `Game`, so fields such as `speakers` must be filled before the phase that uses them.
 */
import { TeamVotePhase as Phase, TeamVoteRole as Role } from '../../../src/records'
import { oneOf, shuffled } from '../chance'
import { nextSeat, seatsAfter } from '../circle'
import type { Game } from './game'
import { checkable, firstGoddess, isCheckDue } from './goddess'
import { resolveAssassination } from './assassination'
import { deal } from './lineUp'
import { isApproved, isFailed, missionsToWin, proposalsPerMission } from './missions'
import { Ending } from './outcome'
import { roleLabels } from './sight'

export interface PhaseRule {
  seconds(game: Game): number
  enter?(game: Game): void
  /** Returns the seats that still have to move. If there are none, the phase ends early. */
  waitsFor?(game: Game): readonly number[]
  /** Returns the seconds until a robot moves. Without this function: one to three seconds. */
  robotsAfter?(game: Game, seat: number): number
  /** Returns seats where robots may move, although the phase doesn't wait for these seats. */
  mayMove?(game: Game): readonly number[]
  /** Called when the phase ends: makes missing decisions, and returns the next phase. */
  leave(game: Game): number
}

export type PhaseRules = Readonly<Record<number, PhaseRule>>

export const lasts = (seconds: number) => () => seconds

/**
 * Only roles listed here can be bought. Servants have no price, which keeps them out of the
 * offers.
 */
const rolePrices: Readonly<Record<number, number>> = {
  [Role.merlin]: 50,
  [Role.assassin]: 50,
  [Role.percival]: 40,
  [Role.morgana]: 40,
  [Role.boss]: 30,
  [Role.oberon]: 20,
  [Role.minion]: 20,
}

/**
 * Seats count from 0, but players see them from 1: seats 4 and 0 become "1，5". The copy protects
 * the caller's list, because `sort` works in place.
 */
const numbers = (seats: readonly number[]) =>
  [...seats]
    .sort((a, b) => a - b)
    .map((seat) => seat + 1)
    .join('，')

/**
 * Shared by both phases in which seats speak in turn. While speakers are left, `leave` returns the
 * current phase, so it starts again for the next one. This needs `enter` to run on each repeat,
 * since `nextSpeaker` takes the seat from the queue.
 */
const speech = (seconds: number, next: number): Omit<PhaseRule, 'enter'> => ({
  // Depends on the speaker, so the length has to be read after `enter` has set one.
  seconds: ({ host, speaker }) => (host.isAuto(speaker) || host.hasShortSpeeches() ? 3 : seconds),
  waitsFor: ({ isSpeechOver, speaker }) => (isSpeechOver ? [] : [speaker]),
  leave: ({ phase, speakers }) => (speakers.length ? phase : next),
})

const nextSpeaker = (game: Game) => {
  // The queue can't be empty here: the phase before the speeches fills it, and a repeat happens
  // only while seats are left.
  game.speaker = game.speakers.shift()!
  game.isSpeechOver = false
  game.hasExtraTime = false
}

const announceMission = (game: Game) => {
  game.log(`<&第${game.round}个任务&>`)
  return Phase.captainPicks
}

const nextMission = (game: Game) => {
  game.round++
  return announceMission(game)
}

/** Returns the team, completed with the captain and random players. */
const fillTeam = ({ team, mission, captain, seats, host }: Game) => {
  const others = shuffled(
    seats.filter((seat) => seat !== captain),
    host.random,
  )
  // A set keeps the order of first appearance, so chosen seats come before the captain, and the
  // captain before random ones. For a team of three with nothing chosen, this gives the captain
  // and two random players. A complete team fills all places and stays as it is, even without the
  // captain.
  return [...new Set([...team, captain, ...others])].slice(0, mission.teamSize)
}

export const phases: PhaseRules = {
  [Phase.start]: { seconds: lasts(6), leave: () => Phase.roleGrab },

  [Phase.roleGrab]: {
    seconds: lasts(10),
    enter(game) {
      const special = game.rules
        .lineUp(game.seats.length, game.host.roleData)
        .filter((role) => rolePrices[role])
      game.offers = shuffled(special, game.host.random)
        .slice(0, 3)
        .map((roleId) => ({ roleId, price: rolePrices[roleId] }))
      // Gives each seat a chance of one in ten to be a buyer. The list matters only for robots,
      // through `mayMove`.
      game.buyers = game.seats.filter(() => game.host.random() < 0.1)
    },
    mayMove: ({ buyers, bought, freeOffers }) =>
      freeOffers.length ? buyers.filter((seat) => !bought.has(seat)) : [],
    leave(game) {
      const { seats, bought, host, rules } = game
      // The line-up must contain the roles offered in `enter`, because `deal` takes the bought
      // ones out of it.
      game.roles = deal(rules.lineUp(seats.length, host.roleData), seats, bought, host.random)
      game.goddesses = firstGoddess(game.roles, game.captain)
      return Phase.roleDeal
    },
  },

  [Phase.roleDeal]: { seconds: lasts(12), leave: announceMission },

  [Phase.captainPicks]: {
    seconds: lasts(60),
    enter(game) {
      // The captaincy moves on with each proposal, after a refused team as well as in a new
      // mission. Only the very first proposal keeps the captain the game started with.
      const isFirst = game.round === 1 && !game.mission.proposals.length
      if (!isFirst) game.captain = nextSeat(game.seats, game.captain)
      // Counts the proposals already voted on: after four refused teams, the fifth is forced.
      game.isForced = game.mission.proposals.length === proposalsPerMission - 1
      game.team = []
      game.isTeamSet = false
      game.isTeamChanged = false
    },
    waitsFor: ({ isTeamSet, captain }) => (isTeamSet ? [] : [captain]),
    leave(game) {
      game.team = fillTeam(game)
      game.speakers = seatsAfter(game.seats, game.captain)
      game.log(`${game.captain + 1}号队长提议：${numbers(game.team)}号`)
      return Phase.speeches
    },
  },

  [Phase.speeches]: { ...speech(30, Phase.captainConfirms), enter: nextSpeaker },

  [Phase.captainConfirms]: {
    seconds: lasts(30),
    // The flag is still true from the picking phase. Unless it is reset, `waitsFor` returns nobody
    // and the captain gets no time to confirm.
    enter(game) {
      game.isTeamSet = false
    },
    waitsFor: ({ isTeamSet, captain }) => (isTeamSet ? [] : [captain]),
    leave(game) {
      if (game.isTeamChanged) game.log(`${game.captain + 1}号队长改为：${numbers(game.team)}号`)
      return Phase.teamVote
    },
  },

  [Phase.teamVote]: {
    seconds: lasts(20),
    enter: ({ votes }) => votes.clear(),
    waitsFor: ({ seats, votes }) => seats.filter((seat) => !votes.has(seat)),
    leave(game) {
      const { seats, votes, captain, team } = game
      const names = game.rules.namesVoters
      // Only an explicit no opposes. A player who didn't vote counts as agreeing: with five
      // players, two opposed and one silent, the team is approved by 3 to 2.
      const opposed = seats.filter((seat) => votes.get(seat) === false)
      const agreed = seats.filter((seat) => !opposed.includes(seat))
      const proposal = { captain, team, agreed, opposed }
      const approved = isApproved(agreed.length, seats.length)
      // The next phase reads the last proposal, and `captainPicks` counts them, so refused teams
      // are stored too.
      game.mission.proposals.push({ ...proposal, isApproved: approved })
      game.log(
        [
          names && agreed.length && `<!${numbers(agreed)}号同意!>`,
          names && opposed.length && `<$${numbers(opposed)}号反对$>`,
          approved ? '组队成功' : '组队失败',
        ]
          .filter(Boolean)
          .join('，'),
      )
      return Phase.teamVoteResult
    },
  },

  [Phase.teamVoteResult]: {
    seconds: lasts(4),
    leave(game) {
      if (game.mission.proposals.at(-1)!.isApproved) return Phase.missionCards
      return game.isForced ? game.finish(false, Ending.teamRefused) : Phase.captainPicks
    },
  },

  [Phase.missionCards]: {
    seconds: lasts(20),
    enter: ({ cards }) => cards.clear(),
    waitsFor: ({ team, cards }) => team.filter((seat) => !cards.has(seat)),
    leave(game) {
      // A missing card counts as a success card, as only a stored false is a fail.
      const failedBy = game.team.filter((seat) => game.cards.get(seat) === false)
      game.mission.failedBy = failedBy
      // One fail card isn't always enough: with seven players the fourth mission still succeeds
      // with one, and fails with two.
      game.mission.isSuccess = !isFailed(game.seats.length, game.round, failedBy.length)
      const fails = failedBy.length ? `，${failedBy.length}张坏票` : ''
      game.log(game.mission.isSuccess ? `<!任务成功!>${fails}` : `<$任务失败$>${fails}`)
      return Phase.missionResult
    },
  },

  [Phase.missionResult]: {
    seconds: lasts(5),
    leave(game) {
      if (game.countMissions(false) >= missionsToWin)
        return game.finish(false, Ending.missionsFailed)
      // The third success doesn't win yet, because evil may still find Merlin.
      if (game.countMissions(true) >= missionsToWin) return Phase.beforeAssassination
      return isCheckDue(game.goddesses, game.round) ? Phase.goddessPick : nextMission(game)
    },
  },

  [Phase.goddessPick]: {
    seconds: lasts(30),
    // Forgets the target of an earlier check; otherwise the phase would have nobody to wait for.
    // The comparison with undefined below matters, since 0 is a valid seat.
    enter(game) {
      game.checked = undefined
    },
    waitsFor: ({ checked, goddess }) => (checked === undefined ? [goddess] : []),
    leave(game) {
      const { goddess, seats, goddesses, host } = game
      // If the holder chose nobody in time, a random seat that never held the goddess is checked.
      game.checked ??= oneOf(checkable(seats, goddesses), host.random)
      // The checked seat becomes a holder, so it can't be checked again.
      game.goddesses = [...goddesses, game.checked]
      game.log(`<?女神：${goddess + 1}号查验了${game.checked + 1}号?>`)
      return Phase.goddessResult
    },
  },

  [Phase.goddessResult]: { seconds: lasts(7), leave: nextMission },

  [Phase.beforeAssassination]: {
    seconds: lasts(3),
    leave(game) {
      game.speakers = seatsAfter(game.evilSeats, game.captain)
      game.log('<&刺杀梅林&>')
      return Phase.evilDiscussion
    },
  },

  [Phase.evilDiscussion]: { ...speech(20, Phase.assassinationPick), enter: nextSpeaker },

  [Phase.assassinationPick]: {
    seconds: lasts(45),
    // A mere selection doesn't end the wait. Unless every evil player confirms, the phase runs for
    // its full time.
    waitsFor: ({ evilSeats, attempts }) =>
      evilSeats.filter((seat) => !attempts.get(seat)?.isLocked),
    leave(game) {
      const result = resolveAssassination(game.attempts, game.roles, game.rules.assassin)
      game.assassinationResult = result
      // A negative `killed` means that no target was chosen, so it must not be shown as a seat.
      const target = result.killed < 0 ? '没有选择' : `选择了${result.killed + 1}号`
      game.log(
        `${roleLabels[game.rules.assassin]}${target}，${result.isMerlin ? '<$刺杀梅林成功$>' : '<!刺杀梅林失败!>'}`,
      )
      return Phase.assassinationResult
    },
  },

  [Phase.assassinationResult]: {
    seconds: lasts(7),
    // A hit on Merlin turns three successful missions into a win for evil.
    leave: (game) =>
      game.assassinationResult!.isMerlin
        ? game.finish(false, Ending.merlinHit)
        : game.finish(true, Ending.merlinMissed),
  },

  [Phase.over]: { seconds: () => Infinity, leave: () => Phase.over },
}
