/** Calls for the state of a running game, its messages and its result. */
import { requestIM } from '@/server/request-IM'
import { type Own, own, signed } from './call'

/**
 * Every call goes through `requestIM` with `sig` and the account key. The game is named `gameId`
 * here, not `gId` as in the moves.
 */
export const short = {
  gameS: (p: Own<'gameId' | 'lastMId'>) => requestIM('api/v1/game/status', own(signed(p))),
  gameLansStatus: (p: Own<'gameId' | 'lastMId'>) =>
    requestIM('api/v1/game/lansStatus', own(signed(p))),
  gameM: (p: Own<'gameId' | 'lastMId'>) => requestIM('api/v1/game/msg', own(signed(p))),
  // The three calls for a result can do without `lastMId`, whereas those for a state or for
  // messages require it.
  gameO: (p: Own<'gameId', 'lastMId'>) => requestIM('api/v1/game/overdata', own(signed(p))),
  gameBS: (p: Own<'gameId' | 'lastMId'>) => requestIM('api/v1/ostravelgame/status', own(signed(p))),
  gameBM: (p: Own<'gameId' | 'lastMId'>) => requestIM('api/v1/ostravelgame/msg', own(signed(p))),
  gameBO: (p: Own<'gameId', 'lastMId'>) =>
    requestIM('api/v1/ostravelgame/overdata', own(signed(p))),
  gameCO: (p: Own<'gameId', 'lastMId'>) =>
    requestIM('api/v1/ostravelgame/autooverdata', own(signed(p))),
}
