import { TeamVoteRole as Role, type TeamVoteRoleSet } from '../../../src/records'
import { type BotMoves, botMoves } from './bots'
import { lineUp } from './lineUp'
import { type MoveRules, moveRules } from './moves'
import { type PhaseRules, phases } from './phases'
import { seenAtDeal } from './sight'

/** What a variant of the game may replace. What it adds to a game's state, a class of its own holds. */
export interface Rules {
  readonly phases: PhaseRules
  readonly moves: MoveRules
  readonly botMoves: BotMoves
  /** Milliseconds that a phase lasts at least, however fast the players are. */
  readonly shortestPhase: number
  /** The log's line on a team vote names the voters; otherwise a card of its own does. */
  readonly namesVoters: boolean
  /** The role whose knife is free and decides. */
  readonly assassin: number
  readonly lineUp: (players: number, roleSet: TeamVoteRoleSet) => readonly number[]
  /** What the deal tells a role of another player's role. */
  readonly seenAtDeal: (own: number, other: number) => number
}

export const flagshipRules: Rules = {
  phases,
  moves: moveRules,
  botMoves,
  // Clients look every two seconds: whatever is shorter they would miss.
  shortestPhase: 3000,
  namesVoters: true,
  assassin: Role.assassin,
  lineUp,
  seenAtDeal,
}
