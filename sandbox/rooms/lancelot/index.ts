/*
 * Defines the Lancelot room type by copying the team-vote type and overriding what differs. The
 * sword moves here only turn request parameters into move objects; `lancelotRules` decides whether
 * they are allowed.
 */
import { wholeNumber } from '../calls'
import type { RoomConfig, RoomKind } from '../kind'
import { teamVote } from '../teamVote'
import { readRoleConfig } from '../teamVote/lineUp'
import { LancelotGame } from './game'
import { lancelotRules } from './rules'

const minPlayers = 8

/** Extra evil roles by number of players. The host chooses only the number of players. */
const roleData = { 8: '2', 9: '2', 10: '2,6' }

/**
 * Unreadable text counts as size 0 and is refused like any size below 8. Roles in the text are
 * ignored in favour of the fixed `roleData`.
 */
const readConfig = (text: string): RoomConfig | undefined => {
  const { max = 0 } = readRoleConfig(text) ?? {}
  return max >= minPlayers ? { max, roleData } : undefined
}

export const lancelot: RoomKind = {
  ...teamVote,
  zType: 1,
  gameType: 1,
  // Size 8 gives "8人…", while size 10 gives "8-10人…".
  name: (max) => `${max === minPlayers ? max : `${minPlayers}-${max}`}人Tolvane兰斯洛特房`,
  minPlayers,
  statusPath: 'api/v1/game/lansstatus',
  robotsEvery: 2000,
  rooms: [
    { zId: 1010, isPermanent: true, max: 8 },
    { zId: 1011, isPermanent: true, max: 9, residents: 9 },
  ],
  roleData,
  readConfig,
  moves: {
    ...teamVote.moves,
    'g/seqaction swordsubmit': ({ seqId }) => ({ do: 'swordsubmit', seat: wholeNumber(seqId) }),
    'g/seqaction swordconfirm': ({ seqId }) => ({ do: 'swordconfirm', seat: wholeNumber(seqId) }),
    'g/seqaction swordcut': ({ seqId }) => ({ do: 'swordcut', seat: wholeNumber(seqId) }),
    'g/seqaction swordcancel': () => ({ do: 'swordcancel' }),
  },
  newGame: (host, now) => new LancelotGame(host, now, lancelotRules),
}
