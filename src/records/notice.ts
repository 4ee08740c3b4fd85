import type { Flag } from './reply'

/** A medal that the player has earned. */
export interface MedalNoticeItem {
  readonly id: number
  readonly color_pic: string
  readonly medal_level: number
  readonly desc: string
  /** Number of games, gifts or the like still missing for the next level; 0 = highest level. */
  readonly surplus_num: number
}

/** A prize that the player can claim. The app adds `rType`, to choose the request for claiming. */
export interface BonusNoticeItem {
  readonly id: number
  readonly bonus_title: string
  readonly bonus_list: readonly string[]
  readonly rType?: 'win' | 'reg'
}

/** Picture and name of a reward. */
export interface RewardItem {
  readonly relation_source: string
  readonly relation_name: string
}

/**
 * State of the seven-day check-in. `bonusList` and `bonusData` are the prizes for entering an
 * invitation code.
 */
export interface InviteReward {
  /** Rewards by day, "1" to "7". */
  readonly signinList: Readonly<Record<string, { readonly bonus: readonly RewardItem[] }>>
  readonly getBonusCount: number
  readonly surplusBonusCount: number
  readonly getBonusPortrait: readonly string[]
  readonly bonusList: readonly RewardItem[]
  readonly bonusData: readonly BonusNoticeItem[]
}

export const LoginNoticeType = {
  firstTopUp: 2,
  joinGroup: 3,
  eventPass: 6,
  newcomerGroup: 7,
  signInReward: 8,
} as const

export interface LoginNoticeItem {
  readonly notice_type: number
  readonly notice_data: unknown
}

interface FollowNotice {
  readonly type: 1
  readonly friend_user_id: number
  readonly friend_user_nick_name: string
  readonly friend_user_portrait: string
  readonly friend_user_sex: number
  /** 1 = the player already follows the new follower. */
  readonly has_follow: Flag
}

interface RoomNotice {
  readonly type: 2
  readonly host_user_nick_name: string
  readonly host_user_portrait: string
  readonly host_user_sex: number
  readonly invite_msg: string
  readonly zroom_id: number
}

interface ActivityNotice {
  readonly type: 3
  readonly activity_name: string
  /** Address of a page in the app. */
  readonly activity_link_url: string
  readonly join_user_list?: readonly {
    readonly portrait: string
    readonly nick_name: string
    readonly sex: number
  }[]
}

interface MessageNotice {
  readonly type: 4
  readonly user_id: number
  readonly nick_name: string
  readonly portrait: string
  readonly sex: number
  readonly content: string
  readonly gift_url?: string
}

/** Content of the in-app banner: a new follower, an invitation, an activity or a message. */
export type PushNotice =
  FollowNotice | RoomNotice | ActivityNotice | MessageNotice | { readonly type: 0 }
