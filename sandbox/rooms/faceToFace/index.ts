import type { RoomKind } from '../kind'
import { teamVote } from '../teamVote'
import { Game } from '../teamVote/game'
import { rules } from './rules'

/** The players sit at one table; nobody speaks through the app. */
export const faceToFace: RoomKind = {
  ...teamVote,
  gameType: 2,
  name: (max) => `${teamVote.minPlayers}-${max}人Tolvane见面房`,
  statusPath: 'api/v1/game/statusbyofflinemeeting',
  // Phones that lie on the table fall asleep.
  offlineAfter: 120_000,
  robotsEvery: 2000,
  rooms: [
    { zId: 1030, isPermanent: true, max: 6 },
    { zId: 1031, isPermanent: true, max: 7, residents: 7 },
  ],
  moves: {
    ...teamVote.moves,
    'g/overteamdis': () => ({ do: 'overteamdis' }),
    'g/overbaddis': () => ({ do: 'overbaddis' }),
  },
  newGame: (host, now) => new Game(host, now, rules),
}
