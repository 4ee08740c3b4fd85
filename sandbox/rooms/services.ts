import type { MedalNoticeItem, Push, UserRecord } from '../../src/records'
import type { Player } from '../world'
import type { Random } from './chance'
import type { Place } from './lobby'

/** Functions that rooms need from the other parts of the servers. */
export interface Services {
  /** Time in the games, in ms since 1970. It can run faster than real time. */
  now(): number
  /** Real time, in ms since 1970. Use it to check who is online, even if the games run faster. */
  wallTime(): number
  readonly random: Random
  /** Takes diamonds for the purchase `what`; throws a `Refusal` if the player can't pay. */
  charge(player: Player, what: string, price: number): void
  /** Uses up one of the player's cards for extra speaking time; returns false if there is none. */
  takeTimeCard(player: Player): boolean
  newBot(): Player
  push(player: Player, frame: Push): void
  /** Whether the player has an open WebSocket. */
  isConnected(player: Player): boolean
  /** Returns a player's profile as another player may see it. */
  seenBy(viewer: Player, player: Player): UserRecord
  follows(player: Player, other: Player): boolean
  /** Adds a finished game to a player's statistics, and returns the medals that it earned. */
  addGame(player: Player, game: FinishedGame): readonly MedalNoticeItem[]
  /** Keeps a finished game for history and replays, except card games and games of robots only. */
  archive(place: Place): void
}

export interface FinishedGame {
  readonly isWin: boolean
  readonly experience: number
  readonly hasHitMerlin?: boolean
  /** Points for the contest of the card game. */
  readonly contest?: number
}
