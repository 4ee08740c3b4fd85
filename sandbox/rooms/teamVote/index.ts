/*
 * Describes the team vote game to the room code as one `RoomKind`: fixed settings, a reader for
 * the chosen configuration and a factory for games. The functions in `moves` turn the string
 * parameters of a request into a typed `Move`. They don't judge whether the move is allowed; that
 * depends on the state of the game and is checked by the rules in `./moves`.
 */
import { wholeNumber, wholeNumbers } from '../calls'
import type { RoomKind } from '../kind'
import { Game } from './game'
import { defaultRoleSet, maxPlayers, minPlayers, readRoleConfig } from './lineUp'
import type { Move } from './moves'
import { flagshipRules } from './rules'
import { beforeGame } from './state'

/**
 * A vote is true only for exactly '1'; any other text, or a missing parameter, counts as a no.
 * `satisfies` checks the results against `Move`, but keeps the literal keys in the type.
 */
const moves = {
  'g/submitaction vover': () => ({ do: 'vover' }),
  'g/submitaction fattack': () => ({ do: 'fattack' }),
  'g/submitaction fattackvote': ({ vote }) => ({ do: 'fattackvote', vote: vote === '1' }),
  'g/tsubmit tmsubmit': ({ seqIds }) => ({ do: 'tmsubmit', team: wholeNumbers(seqIds) }),
  'g/tsubmit tmconfirm': ({ seqIds }) => ({ do: 'tmconfirm', team: wholeNumbers(seqIds) }),
  'g/tsubmit tmvote': ({ vote }) => ({ do: 'tmvote', vote: vote === '1' }),
  'g/tsubmit tkvote': ({ vote }) => ({ do: 'tkvote', vote: vote === '1' }),
  'g/selectrole': ({ roleId }) => ({ do: 'selectrole', role: wholeNumber(roleId) }),
  'g/check': ({ seqId }) => ({ do: 'check', seat: wholeNumber(seqId) }),
  'g/preattack': ({ seqId }) => ({ do: 'preattack', seat: wholeNumber(seqId) }),
  'g/attack': ({ seqId }) => ({ do: 'attack', seat: wholeNumber(seqId) }),
  'g/vaddtime': () => ({ do: 'vaddtime' }),
} satisfies Record<string, (params: Readonly<Record<string, string>>) => Move>

export const teamVote: RoomKind = {
  zType: 0,
  gameType: 1,
  name: (max) => `${minPlayers}-${max}人Tolvane房`,
  seats: maxPlayers,
  minPlayers,
  statusPath: 'api/v1/game/status',
  resultPath: 'api/v1/game/overdata',
  resultEvent: 'TolvaneGameOverResponse',
  giftEvent: 'TolvaneGameMsgResponse',
  rooms: [
    { zId: 8264, isPermanent: true, hasTestTools: true },
    { zId: 1001, isPermanent: true, max: 7, residents: 7, watchers: 3 },
    { zId: 1002, isPermanent: true, max: 10, residents: 10, watchers: 5 },
    { zId: 1003, isPermanent: true, max: 6, residents: 5 },
    { zId: 1004, isPermanent: true, residents: 4 },
  ],
  roleData: defaultRoleSet,
  readConfig: readRoleConfig,
  moves,
  // The rules are passed in, so a variant can use `Game` with another `Rules` object.
  newGame: (host, now) => new Game(host, now, flagshipRules),
  beforeGame,
}
