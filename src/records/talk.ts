/** A conversation in the list of private chats or of in-game chats. */
export interface TalkItem {
  readonly id?: number
  readonly talk_type: number
  readonly receiver_id: number | string
  readonly name: string
  readonly avatar?: string
  readonly sex?: number
  /** Only in-game: seat of the other player. */
  readonly seq_id?: number
  readonly unread_num: number
  readonly msg_text?: string
  readonly updated_at?: string
  /** Time of the last change, in epoch seconds. */
  readonly updated_timestamp?: number
}

export const ChatMessageType = { text: 1, gift: 11, invitation: 12, image: 13 } as const

/** A message in a private or in-game chat. The last fields exist only for certain types. */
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
  /** 0 = the message didn't reach the receiver. */
  readonly send_status?: number
  readonly status?: 'sending' | 'fail'
  /** Address of a picture, without "https://". */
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

/** Some messages of a conversation, newest first. */
export interface TalkRecords {
  readonly rows: readonly ChatMessage[]
  /** Value of `record_id` in the request for the next older messages. */
  readonly record_id: number
}

export interface GroupDetail {
  readonly online_user_list: readonly { readonly avatar: string }[]
  readonly online_user_count: number | string
}
