import type { ApiReply } from './reply'

/** A medal completed in a game. */
export interface MedalNoticeItem {
  readonly id: number
  readonly color_pic: string
  readonly medal_level: number
  readonly desc: string
  readonly surplus_num: number
}

/** A prize to claim; `rType` is the client's note of where it came from. */
export interface BonusNoticeItem {
  readonly id: number
  readonly bonus_title: string
  readonly bonus_list: readonly string[]
  readonly rType?: 'win' | 'reg'
}

/** Something that a player gets: its picture and its name. */
export interface RewardItem {
  readonly relation_source: string
  readonly relation_name: string
}

/** State of the seven-day sign-in. */
export interface InviteReward {
  /** Rewards by day, "1" to "7". */
  readonly signinList: Readonly<Record<string, { readonly bonus: readonly RewardItem[] }>>
  readonly getBonusCount: number
  readonly surplusBonusCount: number
  readonly getBonusPortrait: readonly string[]
  readonly bonusList: readonly RewardItem[]
  readonly bonusData: readonly BonusNoticeItem[]
}

/** What an accepted invite code brings. */
export interface InviteCodeReply extends ApiReply, Partial<InviteReward> {}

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

/** The in-app banner: 1 follow, 2 room invitation, 3 activity invitation, 4 message. */
export interface PushNotice {
  readonly type: number
  readonly [field: string]: unknown
}

/** One conversation of the private-chat list. */
export interface TalkItem {
  readonly id?: number
  readonly talk_type: number
  readonly receiver_id: number | string
  readonly name: string
  readonly avatar?: string
  readonly sex?: number
  /** In-game conversations: the partner's seat. */
  readonly seq_id?: number
  readonly unread_num: number
  readonly msg_text?: string
  readonly updated_at?: string
  /** epoch seconds */
  readonly updated_timestamp?: number
}

/** One row of a private or in-game conversation. */
export interface ChatMessage {
  readonly id: number
  readonly sender_id: number | string
  readonly receiver_id: number | string
  readonly talk_type: number
  // in-game conversations
  readonly user_id?: number | string
  readonly avatar?: string
  readonly content?: unknown
  readonly [field: string]: unknown
}

export interface TalkListReply {
  readonly rows?: readonly TalkItem[]
}
