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
  /** cards in the last play, 0 when there was none in this round */
  readonly lastProduceCount: number
  /** the seat on turn */
  readonly videoSeqId: number
}

export interface CardGame extends GameState<CardGameStatusData> {
  /** "Q", "K" or "A" */
  readonly curRoundLuckCard: string
}

export type CardGameStatus = RoomStatus<CardGame>
