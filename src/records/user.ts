import type { Flag } from './reply'

export interface UserBase {
  /** The player's public id, for voice channels, chats, gifts and most requests. */
  readonly tolvaneId: number
  /** The account key, a secret. Only the player's own profile contains it. */
  readonly UId: string
  /** Another public id, e.g. for follow requests, shared links and web pages. */
  readonly yUId: string
  /** 1 = male, 2 = female. */
  readonly sex: number
  readonly family_id: number
  readonly nickName: string
  readonly signature: string
  readonly birtyday: string
  readonly position: string
  readonly portraitUrl: string
  readonly cdnPortraitUrl: string
  readonly inviteQrcode: string
  readonly creditScore: number
  readonly equipAvatarFrame: string
  readonly equipAvatarFrameIndex: string
  readonly equipAvatarFrameIsSvga: 0 | 1
}

/** An evil player's choice of a target in the assassination. */
export interface AttackMark {
  readonly launchAttackSeqId: number
  readonly launchAttackRoleId: number
  /** "" = no target. */
  readonly acceptAttackSeqId?: number | ''
  readonly acceptAttackRoleId?: number
  readonly attackPoint: number
  /** 0 = the choice is final. */
  readonly launchPreAttackFlag?: 0 | 1
}

/** A player's state in the current game. Optional fields exist only in certain games. */
export interface UserGame {
  readonly gId: number
  readonly seqId: number
  readonly isReady: 0 | 1
  readonly isOffline: 0 | 1
  readonly selfRole: number
  readonly showRole: number
  // team-vote games
  readonly isGoddess?: 0 | 1
  readonly isCaptain?: 0 | 1
  readonly isMember?: 0 | 1
  readonly isSwordHolder?: 0 | 1
  readonly attackData?: readonly AttackMark[]
  readonly attackResultData?: readonly AttackMark[]
  readonly attackCoin?: number
  /** Seconds until the player may propose an early assassination again; 0 = no wait. */
  readonly fAttackTTL?: number
  readonly overSpeech?: 0 | 1
  readonly badOverSpeech?: 0 | 1
  // storyteller games
  readonly isDie?: 0 | 1
  readonly userDieRound?: number
  readonly canVote?: 0 | 1
  readonly canSpeak?: 0 | 1
  readonly canKill?: 0 | 1
  readonly initiateNomination?: 0 | 1
  readonly isNominated?: 0 | 1
  // card game
  readonly userCards?: readonly string[]
  readonly failCount?: number
  readonly addExperience?: number
}

export interface UserOutcome {
  readonly experience: number
  readonly experienceFromLast: number | ''
  readonly experienceToNext: number | ''
  readonly expLevel: string
  /** 1 to 18 */
  readonly expLevelNum: number
  readonly totalNum: number
  readonly winNum: number
  readonly loseNum: number
  readonly winRate: string
}

export interface UserAsset {
  readonly coinNum: number
  readonly goldCoinNum: number
  readonly wealthNum: number
  readonly charmNum: number
  readonly charmToNext: number
  readonly charmLevel: string
  readonly charmLevelNum: number
}

export interface UserFollow {
  readonly hasFollow: 0 | 1
  readonly hasFollowed: 0 | 1
  readonly followNum: number
  readonly fansNum: number
}

export interface AchievedMedal {
  readonly medalId: number
  readonly medalName: string
  readonly medalPic: string
  readonly medalLevel?: number
}

export interface UserMedal {
  readonly achievedNum: number
  readonly achievedMedal: readonly AchievedMedal[]
}

/** A player's profile and statistics, as most replies contain them. */
export interface UserRecord {
  readonly userBase: UserBase
  readonly userGame?: UserGame
  readonly userOutcome: UserOutcome
  readonly userAsset: UserAsset
  readonly userFollow: UserFollow
  readonly userMedal: UserMedal
}

/** A free seat: `userGame` is missing, and the other fields are empty or have default values. */
export interface EmptySeat {
  readonly isSelf: 0
  readonly isEmpty: 1
  readonly isHost: 0
  readonly userBase: Partial<UserBase>
  readonly userGame?: undefined
  readonly userOutcome?: Partial<UserOutcome>
  readonly userAsset?: Partial<UserAsset>
  readonly userFollow?: Partial<UserFollow>
  readonly userMedal?: Partial<UserMedal>
}

export interface TakenSeat extends UserRecord {
  readonly isSelf: 0 | 1
  readonly isEmpty: 0
  readonly isHost: 0 | 1
}

export type SeatUser = TakenSeat | EmptySeat

export interface SeatList {
  readonly userNum: number
  /** In room statuses, a player's index is the seat number; in other lists, it may differ. */
  readonly user: readonly SeatUser[]
}

interface UserPage {
  readonly user: readonly UserRecord[]
  readonly hasMore: Flag
  /** Value of `flId` in the request for the next page. */
  readonly pageValue: number | string
}

/** Replies of `u/userlistaction`, by `actionType`. */
export interface UserLists {
  /** The first entry is the signed-in player. */
  readonly profile: { readonly userList: Pick<UserPage, 'user'> }
  readonly search: { readonly userList: { readonly user: UserRecord } }
  readonly follow: { readonly userList: UserPage }
  readonly fan: { readonly userList: UserPage }
}

export interface SeatsReply {
  readonly userList: SeatList
}
