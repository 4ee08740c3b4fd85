import { cards } from './cards'
import { faceToFace } from './faceToFace'
import type { RoomKind } from './kind'
import { party } from './party'
import { lancelot } from './lancelot'
import { autoStoryteller, storyteller } from './story'
import { teamVote } from './teamVote'

/** A variant of the team-vote room: it waits with the same reply, but has no game yet. */
const variant = (
  zType: number,
  gameType: number,
  title: string,
  statusPath: string,
  fewest = teamVote.fewest,
): RoomKind => ({
  ...teamVote,
  zType,
  gameType,
  name: (max) => `${fewest}-${max}人${title}房`,
  fewest,
  statusPath,
  rooms: [],
  newGame: undefined,
})

const typed = variant(0, 3, 'Tolvane文字', 'api/v1/game/statusbycharacters')

/** Every kind of room that can be opened. A game makes it playable. */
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
