import type { MessageReply } from './message'
import type { BonusNoticeItem, LoginNoticeItem, MedalNoticeItem, PushNotice } from './notice'
import type { GameOverRes } from './result'
import type { StorytellerStatus, StorytellerVoteRound } from './room'
import type { Sent } from './sent'
import type { ChatMessage } from './talk'

/**
 * Message that the phone sends on its WebSocket about every 6 s. The server must reply with a
 * "heartbeat" frame: if none arrives within 6 s, or within 4 s after the player returns to the app,
 * the phone reconnects. The address of the WebSocket contains the player's `uId`.
 */
export interface Heartbeat {
  readonly type: 'heart'
  readonly msg: string
  readonly event: 'heartbeat'
  readonly content: 'ping'
  /** Id of this phone in the push service. */
  readonly deviceId?: string
}

/** Requests the votes of a storyteller game, which arrive as `OstravelGameVoteDataResponse`. */
export interface VoteRequest {
  readonly type: 'OstravelGameVoteDataRequest'
  readonly event: 'OstravelGameVoteDataRequest'
  readonly content: 'ping'
}

/** A message from the server on the WebSocket. */
export interface PushFrame {
  /** "heartbeat", a key of `PushContents`, or "loginout" = the server has signed out this phone. */
  readonly event: string
  /**
   * 200 = success. With any other code, the app ignores the content, except for chat messages, room
   * messages and medals. 440 or 441 in a room's status = the player was removed from the room.
   */
  readonly code: number
  /** "ping" = no content. */
  readonly content?: unknown
  /** 0 = today's play time in teen mode is used up. */
  readonly young_limit?: number | string
}

interface TalkPush {
  readonly sender_id: number | string
  readonly receiver_id: number | string
}

/** A message in an in-game conversation. */
export interface GameTalkPush extends TalkPush {
  /** 1 = between two players, 2 = in a group. */
  readonly talk_type: number
  readonly data: ChatMessage
}

/** Content of the frames, by event. Each content can also be "ping". */
export interface PushContents {
  readonly event_talk: TalkPush & { readonly data: ChatMessage | readonly ChatMessage[] }
  readonly event_game_talk: Sent<GameTalkPush>
  readonly TolvaneGameMsgResponse: Sent<MessageReply>
  readonly OstravelGameMsgResponse: Sent<MessageReply>
  readonly TolvaneGameOverResponse: Sent<GameOverRes>
  readonly OstravelGameOverResponse: Sent<GameOverRes>
  readonly OstravelGameStatusResponse: Sent<StorytellerStatus>
  readonly OstravelGameVoteDataResponse: Sent<readonly StorytellerVoteRound[]>
  readonly BonusNotice: readonly BonusNoticeItem[]
  readonly RegBonusNotice: readonly BonusNoticeItem[]
  readonly LoginNotice: Sent<readonly LoginNoticeItem[]>
  readonly MedalNotice: readonly MedalNoticeItem[]
  readonly PushNotice: PushNotice
}

/** A frame whose content fits its event. The local servers add the `code` when they send it. */
export type Push = {
  readonly [Event in keyof PushContents]: Partial<PushFrame> & {
    readonly event: Event
    readonly content: PushContents[Event] | 'ping'
  }
}[keyof PushContents]
