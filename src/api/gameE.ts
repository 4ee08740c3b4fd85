/** Calls for the party room. */
import type { StorytellerStatus } from '@/records'
import { requestIM } from '@/server/request-IM'
import { type Fields, signed } from './call'

export const gameE = {
  gameES: (p: Fields<'uId' | 'gameId' | 'lastMId'>) =>
    requestIM<StorytellerStatus>('api/v1/ostravelgame/disstatus', signed(p)),
}
