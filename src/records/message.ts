/*
 * Describes the messages of a room as a reply delivers them. `mType` is to be compared with
 * `MessageType`, but it is a plain number, so TypeScript can't narrow a `GameMessage` to a
 * `GiftMessage` or `BarrageMessage` by itself. Code that needs their extra fields must check the
 * type first and then cast.
 */
import type { TakenSeat } from './user'

/**
 * The numbers have gaps, such as 2 and 8, and `mType` can hold a number that isn't listed, so
 * readers need a default case.
 */
export const MessageType = {
  log: 1,
  gift: 3,
  barrage: 4,
  earlyAssassinationProposal: 5,
  earlyAssassinationFailed: 6,
  earlyAssassinationPassed: 7,
  storytellerEntry: 10,
  publicChat: 11,
  voteResult: 12,
  typedVoteResult: 13,
  cardRoundStart: 30,
  challenge: 31,
  challengeReveal: 32,
  challengeText: 33,
  challengeRecord: 34,
} as const

/** A message in a room. The fields after `content` exist only for certain message types. */
export interface GameMessage {
  readonly mId: number
  readonly mType: number
  readonly content: string
  // public chat
  readonly publicSeqId?: number
  readonly publicPortrait?: string
  readonly publicName?: string
  // vote results
  readonly voteList?: {
    readonly voteTrue: readonly number[]
    readonly voteFalse: readonly number[]
  }
  // card game
  readonly lanchSeqId?: number
  readonly acceptSeqId?: number
  readonly produce?: readonly string[]
  readonly questionMsg?: string
  readonly questionResult?: number
  readonly isDie?: 0 | 1
  readonly failSeqId?: number
}

/**
 * The small part of a seated player that a message carries. `isSelf` may be missing, so test it
 * for being set rather than for being false.
 */
type MessageUser = Partial<Pick<TakenSeat, 'isSelf'>> & {
  readonly userBase: Pick<TakenSeat['userBase'], 'cdnPortraitUrl'>
}

export interface GiftMessage extends GameMessage {
  readonly user: MessageUser
  readonly yuser: MessageUser
  readonly giftId: number
  readonly name: string
  readonly giftCount: number
  readonly picThumb: string
  readonly isSvga: 0 | 1
  readonly isFull: 0 | 1
  /** Path of the animation in the phone's download folder `_doc`, beginning with "/". */
  readonly picIndex: string
  readonly picUrl: string
}

export interface BarrageMessage extends GameMessage {
  readonly danName: string
  readonly danPortrait: string
  readonly user: MessageUser
}

export interface GameMessageList {
  readonly msgNum: number
  /** Newest first. */
  readonly msg: readonly GameMessage[]
}

export interface MessageReply {
  readonly msgList: GameMessageList
  readonly lastMId: number
}
