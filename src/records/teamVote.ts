import type { GameState, RoomStatus } from './room'
import type { AttackMark } from './user'

export const TeamVotePhase = {
  waiting: 1000,
  start: 1500,
  roleGrab: 2000,
  roleDeal: 4000,
  captainPicks: 6000,
  /** Lancelot games: the captain gives the sword to a team member. */
  swordGive: 6500,
  speeches: 7000,
  captainConfirms: 8000,
  /** Lancelot games: the captain confirms who holds the sword. */
  swordConfirm: 8500,
  teamVote: 9000,
  teamVoteResult: 10000,
  missionCards: 11000,
  /** Lancelot games: the sword's holder may reverse a member's card (success or failure). */
  swordCut: 11400,
  missionResult: 12000,
  goddessPick: 13000,
  goddessResult: 14000,
  beforeAssassination: 15000,
  evilDiscussion: 16000,
  assassinationPick: 17000,
  assassinationResult: 18000,
  over: 19000,
} as const
export type TeamVotePhase = (typeof TeamVotePhase)[keyof typeof TeamVotePhase]

/** Role ids. 9 to 11 aren't roles: they say what a player knows about another seat. */
export const TeamVoteRole = {
  hidden: 0,
  merlin: 1,
  boss: 2,
  percival: 3,
  morgana: 4,
  assassin: 5,
  oberon: 6,
  minion: 7,
  servant: 8,
  knownGood: 9,
  knownEvil: 10,
  merlinOrMorgana: 11,
  goodLancelot: 12,
  evilLancelot: 13,
} as const

/** A proposed team. Lists of seats are texts: seat numbers from 0, separated by commas. */
export interface TeamVoteRecord {
  /** "" = no proposal. */
  readonly teamCaptainSeqId: string
  readonly teamTeammateSeqId: string
  readonly teamAgreeSeqId: string
  readonly teamAgainstSeqId: string
  readonly teamResult: string
}

export interface TaskResult {
  /** 0 = not played yet, 1 = success, 2 = failure. */
  readonly isSuccess: number
  readonly taskRound: number
  readonly taskTeamNum: number
  /** Number of fail cards that were played. */
  readonly failAgainstCount: number
  readonly taskResultString: string
  /** Lancelot games: seat whose card was changed with the sword; -1 = none. */
  readonly swordCutSeqId?: number
  readonly records: readonly TeamVoteRecord[]
}

/** Missions by their number, "1" to "5". */
export type TaskResults = Readonly<Record<string, TaskResult>>

/** Data of the current phase. Most fields exist only in certain phases. */
export interface TeamVoteStatusData {
  /**
   * Seats that have held the goddess, first holder first. The goddess is the right to check a
   * player's camp. It passes to the checked player.
   */
  readonly historyGoddessSeqList?: readonly number[]
  /** Phases 6000, 8000: size of the team. */
  readonly teamNum?: number
  /** Phases 7000, 16000: seat of the speaker. */
  readonly videoSeqId?: number
  /** Phase 10000: 1 = the team was approved. */
  readonly teamResult?: 0 | 1
  /** Phase 11000: hint for evil players. */
  readonly badRoleTips?: string
  /** Phase 13000: seat that holds the goddess; -1 = none. */
  readonly curGoddessSeqId?: number
  /** Phase 14000: seat that was checked. */
  readonly showCheckSeqId?: number | ''
  /** Phase 14000, only for the player who checked the seat: 1 = good, 0 = evil. */
  readonly showRoleResult?: 0 | 1
  /** Phase 14000: message for all other players. */
  readonly showRoleResultText?: string
  /** Phase 18000: 1 = Merlin was assassinated. */
  readonly killResult?: 0 | 1
  /** Phase 18000: seat that was assassinated; -1 = none. */
  readonly killSeqId?: number
  readonly killAttackList?: readonly AttackMark[]
}

export interface TeamVoteGame extends GameState<TeamVoteStatusData> {
  /** {} before the game. */
  readonly taskResult: TaskResults
  readonly roleShowText: string
  /** 1 = the player can propose an early assassination. */
  readonly bolFAttack: 0 | 1
  /** 1 = the evil side wins if this team is rejected. */
  readonly bolForceTeamRound: 0 | 1
  /** 1 = this mission fails only with two fail cards. */
  readonly bolProtectRound: 0 | 1
  /** Lancelot games: one digit per mission; 1 = both Lancelots change sides before that mission. */
  readonly roleChangeRule?: string
  /** Lancelot games: the server's tip for the phases in which the sword is given or used. */
  readonly announce?: string
}

export interface GuideTip {
  readonly gmsg_id: number | string
  readonly content: string
}

export interface RoomPoolOffer {
  readonly parcelStatus: 0 | 1
  readonly haveMatchRoom: 0 | 1
  readonly zRoomId?: number
  readonly gameId?: number
  readonly roomUserList?: readonly { readonly portraitUrl: string }[]
}

export interface RoleGrabOffer {
  /** Number of roles that players can buy before roles are dealt; 0 = none. */
  readonly roleNum: number
  readonly roleList: readonly { readonly roleId: number; readonly price: number }[]
}

export interface TeamVoteStatus extends RoomStatus<TeamVoteGame> {
  readonly bolExtraTime: 0 | 1
  readonly bolAddTimeEnable: 0 | 1
  readonly guideList: { readonly guide: readonly GuideTip[] }
  readonly parcelInfo: RoomPoolOffer
  /** Only in phase 2000. */
  readonly selectRoleConf?: RoleGrabOffer
}
