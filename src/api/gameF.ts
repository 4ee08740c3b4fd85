/** Calls for the face-to-face team-vote room. */
import type { TeamVoteStatus } from '@/records'
import { request } from '@/server/request'
import { requestIM } from '@/server/request-IM'
import { type Fields, signed } from './call'

export const gameF = {
  gameS: (p: Fields<'uId' | 'gameId' | 'lastMId'>) =>
    requestIM<TeamVoteStatus>('api/v1/game/statusByOfflineMeeting', signed(p)),
  overteamdis: (p: Fields<'uId' | 'gId'>) => request('g/overteamdis', signed(p)),
  overbaddis: (p: Fields<'uId' | 'gId'>) => request('g/overbaddis', signed(p)),
}
