import type { MedalNoticeItem, Push, UserRecord } from '../../src/records'
import type { Player } from '../world'
import type { Random } from './chance'
import type { Place } from './lobby'

/** What the rooms need from the rest of the servers. */
export interface Services {
  /** epoch milliseconds of the games, whatever their speed */
  now(): number
  /** Epoch milliseconds on the wall: players poll in real time. */
  wallTime(): number
  readonly random: Random
  /** Takes diamonds for what is named, or refuses. */
  charge(player: Player, what: string, price: number): void
  /** Takes a card for extra time, if the player has one. */
  takeTimeCard(player: Player): boolean
  newBot(): Player
  push(player: Player, frame: Push): void
  /** Has a long connection open. */
  isConnected(player: Player): boolean
  /** A player's record as another one may see it. */
  seenBy(viewer: Player, player: Player): UserRecord
  follows(player: Player, other: Player): boolean
  /** Writes a finished game into the player's record; tells the medals that it brought. */
  addGame(player: Player, game: FinishedGame): readonly MedalNoticeItem[]
  /** Keeps a finished game for those who look back on it. */
  archive(place: Place): void
}

export interface FinishedGame {
  readonly isWin: boolean
  readonly experience: number
  readonly hasHitMerlin?: boolean
  /** Points for the contest of the card games. */
  readonly contest?: number
}
