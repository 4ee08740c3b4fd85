import { TeamVoteRole as Role, type TeamVoteRoleSet } from '../../../src/records'
import { type BotMoves, botMoves } from './bots'
import { lineUp } from './lineUp'
import { type MoveRules, moveRules } from './moves'
import { type PhaseRules, phases } from './phases'
import { seenAtDeal } from './sight'

/** Rules that a variant can replace. Additional state belongs in a subclass of `Game`. */
export interface Rules {
  readonly phases: PhaseRules
  readonly moves: MoveRules
  readonly botMoves: BotMoves
  /** Minimum length of a phase in ms, however fast the players are. */
  readonly shortestPhase: number
  /** Whether the log entry on a team vote names the voters. Otherwise a separate message does. */
  readonly namesVoters: boolean
  /**
   * Role whose attempt decides the assassination. Other evil players pay for their attempts, which
   * don't affect who wins.
   */
  readonly assassin: number
  readonly lineUp: (players: number, roleSet: TeamVoteRoleSet) => readonly number[]
  /** Returns what a player with role `own` learns about role `other` when roles are dealt. */
  readonly seenAtDeal: (own: number, other: number) => number
}

export const flagshipRules: Rules = {
  phases,
  moves: moveRules,
  botMoves,
  // Clients poll every two seconds, and would miss shorter phases.
  shortestPhase: 3000,
  namesVoters: true,
  assassin: Role.assassin,
  lineUp,
  seenAtDeal,
}
