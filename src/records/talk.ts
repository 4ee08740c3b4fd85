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
