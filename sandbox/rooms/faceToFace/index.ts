import type { RoomKind } from '../kind'
import { teamVote } from '../teamVote'
import { Game } from '../teamVote/game'
import { rules } from './rules'

/** Team-vote rooms for players who sit together at a real table. The app transmits no voices. */
export const faceToFace: RoomKind = {
  ...teamVote,
  gameType: 2,
  name: (max) => `${teamVote.minPlayers}-${max}人Tolvane见面房`,
  statusPath: 'api/v1/game/statusbyofflinemeeting',
  // Players count as offline later than in other rooms: phones that lie on the table go to sleep
  // and stop polling.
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
