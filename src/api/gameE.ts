/** Calls for the party room. */
import { requestIM } from '@/server/request-IM'
import { type Own, own, signed } from './call'

export const gameE = {
  gameES: (p: Own<'gameId' | 'lastMId'>) =>
    requestIM('api/v1/ostravelgame/disstatus', own(signed(p))),
}
