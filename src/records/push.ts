import type { MessageReply } from './message'
import type { BonusNoticeItem, LoginNoticeItem, MedalNoticeItem, PushNotice } from './notice'
import type { GameOverRes } from './result'
import type { StorytellerStatus, StorytellerVoteRound } from './room'
import type { Sent } from './sent'
import type { ChatMessage } from './talk'

/**
 * What the phone says every 6 s on the long connection, whose address names the player by his key
 * (`uId`), as requests do. A frame of the event "heartbeat" answers it: a phone that gets none within
 * 6 s opens a new connection.
 */
export interface Heartbeat {
  readonly type: 'heart'
  readonly msg: string
  readonly event: 'heartbeat'
  readonly content: 'ping'
  /** Names the phone for pushes of the system. */
  readonly deviceId?: string
}

/** The phone asks so for the votes of a storyteller's game; `OstravelGameVoteDataResponse` brings them. */
export interface VoteRequest {
  readonly type: 'OstravelGameVoteDataRequest'
  readonly event: 'OstravelGameVoteDataRequest'
  readonly content: 'ping'
}

/** One frame that the server sends. */
export interface PushFrame {
  /** "heartbeat", "loginout" once the account has signed in on another phone, or one of `PushContents` */
  readonly event: string
  /**
   * 200. Without it prizes, notices, votes, results and the storyteller's status are dropped; 440 and
   * 441 in place of that status tell that the player was removed from the room.
   */
  readonly code: number
  /** "ping" = nothing to apply */
  readonly content?: unknown
  /** 0 = the teen-mode play time of today is used up */
  readonly young_limit?: number | string
}

interface TalkPush {
  readonly sender_id: number | string
  readonly receiver_id: number | string
}

/** A line of an in-game conversation. */
export interface GameTalkPush extends TalkPush {
  /** 1 one-to-one, 2 group */
  readonly talk_type: number
  readonly data: ChatMessage
}

/** What the frames of each event carry, or "ping". */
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

/** A frame whose content fits its event, as the local servers write it: they add the `code`. */
export type Push = {
  readonly [Event in keyof PushContents]: Partial<PushFrame> & {
    readonly event: Event
    readonly content: PushContents[Event] | 'ping'
  }
}[keyof PushContents]
