/** Calls for the card room. */
import type { CardGameStatus, GameOverRes } from '@/records'
import { request } from '@/server/request'
import { requestIM } from '@/server/request-IM'
import { type Fields, signed } from './call'

export const gameH = {
  gameS: (p: Fields<'uId' | 'gameId' | 'lastMId'>) =>
    requestIM<CardGameStatus>('api/v1/morvantigame/status', signed(p)),
  overdata: (p: Fields<'uId' | 'gameId'>) =>
    requestIM<GameOverRes>('api/v1/morvantigame/overdata', signed(p)),
  produce: (p: Fields<'uId' | 'gId' | 'cards'>) => request('g/produce', signed(p)),
  question: (p: Fields<'uId' | 'gId'>) => request('g/question', signed(p)),
  closegame2: (p: Fields<'gId'>) => request('g/closegame2', signed(p)),
  changeroomztype: (p: Fields<'zId' | 'uId' | 'ztype'>) => request('z/Changeroomztype', signed(p)),
}
