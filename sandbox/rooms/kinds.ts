import { cards } from './cards'
import { faceToFace } from './faceToFace'
import type { RoomKind } from './kind'
import { lancelot } from './lancelot'
import { party } from './party'
import { autoStoryteller, storyteller } from './story'
import { teamVote } from './teamVote'
import { typed } from './typed'

/** All room types. Those without `newGame` are for talking only. */
export const roomKinds: readonly RoomKind[] = [
  teamVote,
  faceToFace,
  typed,
  lancelot,
  storyteller,
  autoStoryteller,
  party,
  cards,
]
