import type { GameState, RoomStatus } from './room'
import type { AttackMark } from './user'

export const TeamVotePhase = {
  waiting: 1000,
  start: 1500,
  roleGrab: 2000,
  roleDeal: 4000,
  captainPicks: 6000,
  /** Lancelot games: the captain gives the sword to a member … */
  swordGive: 6500,
  speeches: 7000,
  captainConfirms: 8000,
  /** … confirms its holder … */
  swordConfirm: 8500,
  teamVote: 9000,
  teamVoteResult: 10000,
  missionCards: 11000,
  /** … who may turn one card round. */
  swordCut: 11400,
  missionResult: 12000,
  goddessPick: 13000,
  goddessResult: 14000,
  beforeKnife: 15000,
  evilDiscussion: 16000,
  knifePick: 17000,
  knifeResult: 18000,
  over: 19000,
} as const
export type TeamVotePhase = (typeof TeamVotePhase)[keyof typeof TeamVotePhase]

/** Role ids; 9 to 11 only tell what a viewer knows of another seat. */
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

/** One proposal; lists of seats are comma-separated 0-based seat numbers. */
export interface TeamVoteRecord {
  /** empty = no proposal */
  readonly teamCaptainSeqId: string
  readonly teamTeammateSeqId: string
  readonly teamAgreeSeqId: string
  readonly teamAgainstSeqId: string
  readonly teamResult: string
}

export interface TaskResult {
  /** 0 not played, 1 success, 2 failure */
  readonly isSuccess: number
  readonly taskRound: number
  readonly taskTeamNum: number
  /** fail cards played */
  readonly failAgainstCount: number
  readonly taskResultString: string
  /** Lancelot games: seat whose card the sword turned round, -1 = none */
  readonly swordCutSeqId?: number
  readonly records: readonly TeamVoteRecord[]
}

/** Missions by their number, "1" to "5". */
export type TaskResults = Readonly<Record<string, TaskResult>>

/** Data of the phase; every phase fills its own fields. */
export interface TeamVoteStatusData {
  /** The first holder, then every seat that was inspected. */
  readonly historyGoddessSeqList?: readonly number[]
  /** 6000, 8000 */
  readonly teamNum?: number
  /** speaker of 7000 and 16000 */
  readonly videoSeqId?: number
  /** 10000: 1 = approved */
  readonly teamResult?: 0 | 1
  /** 11000, evil players only */
  readonly badRoleTips?: string
  /** 13000, -1 = none */
  readonly curGoddessSeqId?: number
  /** 14000 */
  readonly showCheckSeqId?: number | ''
  /** 14000, for the goddess only: 1 = good */
  readonly showRoleResult?: 0 | 1
  /** 14000, for everybody else */
  readonly showRoleResultText?: string
  /** 18000: 1 = Merlin was hit */
  readonly killResult?: 0 | 1
  /** 18000, -1 = none */
  readonly killSeqId?: number
  readonly killAttackList?: readonly AttackMark[]
}

export interface TeamVoteGame extends GameState<TeamVoteStatusData> {
  /** Empty before the game. */
  readonly taskResult: TaskResults
  readonly roleShowText: string
  /** The early assassination can be proposed. */
  readonly bolFAttack: 0 | 1
  /** A rejected team gives the evil camp the win. */
  readonly bolForceTeamRound: 0 | 1
  /** The mission fails only with two fail cards. */
  readonly bolProtectRound: 0 | 1
  /** Lancelot rooms: a digit for each mission, 1 = the two Lancelots change sides before it. */
  readonly roleChangeRule?: string
  /** Lancelot rooms: what the server says about a sword phase. */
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
  /** 0 = no role grab in this game */
  readonly roleNum: number
  readonly roleList: readonly { readonly roleId: number; readonly price: number }[]
}

export interface TeamVoteStatus extends RoomStatus<TeamVoteGame> {
  readonly bolExtraTime: 0 | 1
  readonly bolAddTimeEnable: 0 | 1
  readonly guideList: { readonly guide: readonly GuideTip[] }
  readonly parcelInfo: RoomPoolOffer
  /** in 2000 only */
  readonly selectRoleConf?: RoleGrabOffer
}
