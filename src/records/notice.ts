import type { Flag } from './reply'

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
  /** 1 = the player follows him already */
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
  /** a page of the app */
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

/** What the in-app banner tells: a new follower, an invitation, or a message. */
export type PushNotice =
  FollowNotice | RoomNotice | ActivityNotice | MessageNotice | { readonly type: 0 }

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

export const ChatMessageType = { text: 1, gift: 11, invitation: 12, image: 13 } as const

/** One row of a private or in-game conversation; the last groups belong to single kinds. */
export interface ChatMessage {
  readonly id: number
  readonly msg_type?: number
  readonly talk_type: number
  readonly sender_id: number | string
  readonly receiver_id: number | string
  /** The sender's `tolvaneId`. */
  readonly user_id?: number | string
  readonly nickname?: string
  readonly avatar?: string
  readonly sex?: number
  readonly content?: unknown
  /** 0 = it did not reach the receiver */
  readonly send_status?: number
  readonly status?: 'sending' | 'fail'
  /** Location of a picture, without a scheme. */
  readonly image?: string
  // invitations into a room
  readonly zroom_id?: number
  readonly game_id?: number
  readonly game_type?: number
  readonly ztype?: number | string
  readonly zroom_game_type?: number
  // gifts
  readonly gift_id?: number
  readonly gift_count?: number
}

/** A page of a conversation, newest first. */
export interface TalkRecords {
  readonly rows: readonly ChatMessage[]
  /** Asks for the next older page. */
  readonly record_id: number
}

export interface GroupDetail {
  readonly online_user_list: readonly { readonly avatar: string }[]
  readonly online_user_count: number | string
}
