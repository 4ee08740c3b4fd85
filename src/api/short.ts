/** Calls for the state of a running game, its messages and its result. */
import type { MessageReply, StorytellerStatus, GameOverRes, TeamVoteStatus } from '@/records'
import { requestIM } from '@/server/request-IM'
import { type Fields, signed } from './call'

export const short = {
  gameS: (p: Fields<'uId' | 'gameId' | 'lastMId'>) =>
    requestIM<TeamVoteStatus>('api/v1/game/status', signed(p)),
  gameLansStatus: (p: Fields<'uId' | 'gameId' | 'lastMId'>) =>
    requestIM<TeamVoteStatus>('api/v1/game/lansStatus', signed(p)),
  gameM: (p: Fields<'uId' | 'gameId' | 'lastMId'>) =>
    requestIM<MessageReply>('api/v1/game/msg', signed(p)),
  gameO: (p: Fields<'uId' | 'gameId' | 'lastMId'>) =>
    requestIM<GameOverRes>('api/v1/game/overdata', signed(p)),
  gameBS: (p: Fields<'uId' | 'gameId' | 'lastMId'>) =>
    requestIM<StorytellerStatus>('api/v1/ostravelgame/status', signed(p)),
  gameBM: (p: Fields<'uId' | 'gameId' | 'lastMId'>) =>
    requestIM<MessageReply>('api/v1/ostravelgame/msg', signed(p)),
  gameBO: (p: Fields<'uId' | 'gameId' | 'lastMId'>) =>
    requestIM<GameOverRes>('api/v1/ostravelgame/overdata', signed(p)),
  gameCO: (p: Fields<'uId' | 'gameId' | 'lastMId'>) =>
    requestIM<GameOverRes>('api/v1/ostravelgame/autooverdata', signed(p)),
}
