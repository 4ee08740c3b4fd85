import type { GameState, RoomStatus } from './room'

export const CardGamePhase = {
  waiting: 1000,
  start: 1500,
  luckyCard: 2000,
  deal: 3000,
  play: 4000,
  challenge: 5000,
  challengeResult: 5200,
  trigger: 6000,
  shot: 7000,
  over: 8000,
} as const

export interface CardGameStatusData {
  /** Number of cards in the last play; 0 = no play in this round yet. */
  readonly lastProduceCount: number
  /** Seat of the player whose turn it is. */
  readonly videoSeqId: number
}

export interface CardGame extends GameState<CardGameStatusData> {
  /** Lucky card of the round, "Q", "K" or "A": players claim to play only lucky cards. */
  readonly curRoundLuckCard: string
}

export type CardGameStatus = RoomStatus<CardGame>
