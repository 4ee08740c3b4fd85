/** Calls for the team-vote room in which players type instead of speaking. */
import { requestChange, requestMove } from '@/server/request'
import { requestIM } from '@/server/request-IM'
import { type Own, own, signed } from './call'
import { game } from './game'

export const gameD = {
  // Calls through `requestIM` name the game `gameId`, the others in this object `gId`. This one
  // adds no `sig`, unlike `gameM`.
  gameSB: (p: Own<'gameId' | 'lastMId'>) => requestIM('api/v1/game/statusByCharacters', own(p)),
  gameM: (p: Own<'gameId' | 'lastMId'>) => requestIM('api/v1/game/msg', own(signed(p))),
  // Ending a speech is a move with a short timeout, whereas `spublic` below sends text as an
  // ordinary change.
  Overspeech: (p: Own<'gId'>) => requestMove('g/Overspeech', own(signed(p))),
  spublic: (p: Own<'content' | 'gId' | 'localMId'>) => requestChange('g/spublic', own(signed(p))),
  submitAction: game.submitAction,
}
