/** Calls for the face-to-face team-vote room. */
import { requestMove } from '@/server/request'
import { requestIM } from '@/server/request-IM'
import { type Own, own, signed } from './call'

export const gameF = {
  gameS: (p: Own<'gameId' | 'lastMId'>) =>
    requestIM('api/v1/game/statusByOfflineMeeting', own(signed(p))),
  // Ending a discussion counts as a move: it times out after 2.5 seconds, so the player can repeat
  // it in time.
  overteamdis: (p: Own<'gId'>) => requestMove('g/overteamdis', own(signed(p))),
  overbaddis: (p: Own<'gId'>) => requestMove('g/overbaddis', own(signed(p))),
}
