import type { MedalNoticeItem } from './notice'
import type { SeatList, TakenSeat } from './user'

/** Result of a finished game as one of its players or spectators gets it. */
export interface GameOverRes {
  /** team-vote: 1 good, 0 evil; storyteller: 2 good, 1 evil, 3 none; card game: 3 none */
  readonly gameResult: number | ''
  readonly resType?: number
  readonly resultText?: string
  readonly addExperience: number
  readonly medalCompleteList: readonly MedalNoticeItem[]
  /** The caller; a spectator has seat -1. */
  readonly user: TakenSeat
  /** Taken seats only, with their real roles. */
  readonly niceUser?: SeatList
  readonly badUser?: SeatList
  readonly niceMvpSeqId?: number
  readonly badMvpSeqId?: number
  // team-vote
  readonly bolSelfEvil?: 0 | 1
  // storyteller
  readonly bolSelfBad?: 0 | 1
  // card game
  readonly bolSelfRank?: 0 | 1
  readonly allUser?: SeatList
}
