/** Calls for the card room. */
import { requestChange, requestMove } from '@/server/request'
import { requestIM } from '@/server/request-IM'
import { type Fields, type Own, own, signed } from './call'

export const gameH = {
  gameS: (p: Own<'gameId' | 'lastMId'>) => requestIM('api/v1/morvantigame/status', own(signed(p))),
  overdata: (p: Own<'gameId'>) => requestIM('api/v1/morvantigame/overdata', own(signed(p))),
  // Playing cards and questioning them are moves, so both get the short timeout.
  produce: (p: Own<'gId' | 'cards'>) => requestMove('g/produce', own(signed(p))),
  question: (p: Own<'gId'>) => requestMove('g/question', own(signed(p))),
  // Closing a game is no move, so it uses `requestChange`. Only `sig` is added, no account key.
  closegame2: (p: Fields<'gId'>) => requestChange('g/closegame2', signed(p)),
  changeroomztype: (p: Own<'zId' | 'ztype'>) => requestChange('z/Changeroomztype', own(signed(p))),
}
