/** Calls for the typed team-vote room. */
import type { MessageReply, RoomActionReply, TeamVoteStatus } from '@/records'
import { request } from '@/server/request'
import { requestIM } from '@/server/request-IM'
import { type Fields, signed } from './call'

export const gameD = {
  gameSB: (p: Fields<'uId' | 'gameId' | 'lastMId'>) =>
    requestIM<TeamVoteStatus>('api/v1/game/statusByCharacters', p),
  gameM: (p: Fields<'uId' | 'gameId' | 'lastMId'>) =>
    requestIM<MessageReply>('api/v1/game/msg', signed(p)),
  Overspeech: (p: Fields<'uId' | 'gId'>) => request('g/Overspeech', signed(p)),
  spublic: (p: Fields<'uId' | 'content' | 'gId' | 'localMId'>) => request('g/spublic', signed(p)),
  submitAction: (p: Fields<'uId' | 'gId' | 'actionType'>) =>
    request<RoomActionReply>('g/submitaction', signed(p)),
}
