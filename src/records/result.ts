import type { MedalNoticeItem } from './notice'
import type { SeatList, TakenSeat } from './user'

/** Result of a finished game, for one player or spectator. */
export interface GameOverRes {
  /**
   * Winner. Team vote: 1 = good side, 0 = evil side. Storyteller: 2 = good side, 1 = evil side, 3 =
   * nobody. Card games have no winning side: 3 = the game has no ranking.
   */
  readonly gameResult: number | ''
  readonly resType?: number
  readonly resultText?: string
  readonly addExperience: number
  readonly medalCompleteList: readonly MedalNoticeItem[]
  /** The player or spectator who gets this result; spectators have seat -1. */
  readonly user: TakenSeat
  /** Taken seats of the good side, and of the evil side, with their real roles. */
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
