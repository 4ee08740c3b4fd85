import type { Flag } from './reply'
import type { UserRecord } from './user'

/** State of the account, and the game in which the player still is. */
export interface SyncStatus {
  readonly payAttackStatus: Flag
  readonly realNameStatus: Flag
  readonly canFillInviteCodeStatus: Flag
  /** "1" = teen mode is on, "2" = off */
  readonly youngStatus: string
  readonly positionAvailableStatus?: Flag
  readonly newUserStatus: Flag
  readonly canUpdateSexStatus: Flag
  /** 0 = no game */
  readonly gId: number
  readonly zId: number
  readonly zroomZtype: number
  readonly zroomGametype: number
  readonly user: UserRecord
}

export interface Medal {
  readonly isAchieved: boolean
  readonly colorPic: string
  readonly grayPic: string
  readonly medalDesc: string
}

export interface MedalListReply {
  readonly medalList: {
    readonly achievedNum: number
    readonly medalNum: number
    readonly medal: readonly Medal[]
  }
}

/** Reply of `fl/flaction`. It has content only for the action "blackstatus". */
export interface FollowActionReply {
  /** 1 = the player has blocked the other one. */
  readonly blackStatus?: Flag
}
