import { TeamVotePhase as Phase, TeamVoteRole as Role } from '../../../src/records'
import { type Random, oneOf, shuffled } from '../chance'
import { checkable } from './goddess'
import type { Move as RoomMove } from '../kind'
import type { AssassinationChoice } from './assassination'
import { isEvil } from './lineUp'
import type { Move } from './moves'

/** The game as seen by the player on `seat`. Robots decide only by these data. */
export interface BotView {
  readonly seat: number
  readonly role: number
  readonly isEvil: boolean
  readonly seenRoles: ReadonlyMap<number, number>
  /** Number of failed missions in which each seat took part. */
  readonly failures: ReadonlyMap<number, number>
  readonly isAskedForAssassination: boolean
  readonly isGoodNearlyThere: boolean
  readonly isForced: boolean
  readonly team: readonly number[]
  readonly teamSize: number
  readonly goddesses: readonly number[]
  /** Roles for sale that nobody has bought yet. */
  readonly offers: readonly number[]
  readonly attempt?: AssassinationChoice
}

export const isKnownEvil = ({ seenRoles }: BotView, seat: number) => {
  const role = seenRoles.get(seat)!
  return role === Role.knownEvil || isEvil(role)
}

const pickTeam = (view: BotView, random: Random) => {
  const others = shuffled(
    [...view.seenRoles.keys()].filter((seat) => seat !== view.seat),
    random,
  )
  // Good captains prefer players with few failed missions, and choose known evil players last.
  const doubts = (seat: number) => (isKnownEvil(view, seat) ? Infinity : view.failures.get(seat)!)
  if (!view.isEvil)
    others.sort((a, b) => (doubts(a) > doubts(b) ? 1 : doubts(a) < doubts(b) ? -1 : 0))
  return [view.seat, ...others].slice(0, view.teamSize)
}

const suspicionOf = ({ seat, failures }: BotView, team: readonly number[]) =>
  team.reduce((sum, member) => sum + (member === seat ? 0 : failures.get(member)!), 0)

export const agreesToTeam = (view: BotView, random: Random) => {
  const hasEvil = view.team.some((seat) => isKnownEvil(view, seat))
  if (view.isEvil) return hasEvil
  if (view.isForced) return true
  return !hasEvil && suspicionOf(view, view.team) <= suspicionOf(view, pickTeam(view, random))
}

const pickTarget = (view: BotView, random: Random) =>
  oneOf(
    [...view.seenRoles.keys()].filter((seat) => !isKnownEvil(view, seat)),
    random,
  )

export type BotMoves = Readonly<Record<number, (view: BotView, random: Random) => RoomMove>>

export const botMoves = {
  [Phase.roleGrab]: ({ offers }, random) => ({ do: 'selectrole', role: oneOf(offers, random) }),
  [Phase.captainPicks]: (view, random) => ({ do: 'tmsubmit', team: pickTeam(view, random) }),
  [Phase.speeches]: () => ({ do: 'vover' }),
  [Phase.captainConfirms]: ({ team }) => ({ do: 'tmconfirm', team }),
  [Phase.teamVote]: (view, random) => ({ do: 'tmvote', vote: agreesToTeam(view, random) }),
  [Phase.missionCards]: ({ isEvil }, random) => ({
    do: 'tkvote',
    vote: !isEvil || random() >= 0.7,
  }),
  [Phase.goddessPick]: ({ seenRoles, goddesses }, random) => ({
    do: 'check',
    seat: oneOf(checkable([...seenRoles.keys()], goddesses), random),
  }),
  [Phase.evilDiscussion]: () => ({ do: 'vover' }),
  [Phase.assassinationPick]: (view, random) =>
    view.attempt
      ? { do: 'attack', seat: view.attempt.target }
      : { do: 'preattack', seat: pickTarget(view, random) },
} satisfies Readonly<Record<number, (view: BotView, random: Random) => Move>>

/** Returns a robot's vote on an early assassination: yes if the good camp has almost won. */
export const robotAssassinationVote = ({ isGoodNearlyThere }: BotView): Move => ({
  do: 'fattackvote',
  vote: isGoodNearlyThere,
})
