/** Calls for the test panel. */
import { request } from '@/server/request'
import { type Fields, own, signed } from './call'

export const gameTest = {
  // The server takes the command from somebody in the room only, so it must know the caller.
  getClosegame: (p: Fields<'gId'>) => request('g/closegame', own(signed(p))),
  getClosestage: (p: Fields<'gId' | 'uId'>) => request('g/closestage', signed(p)),
  getAddrobot: (p: Fields<'gId' | 'uId'>) => request('g/addrobot', signed(p)),
  getGetrole: (p: Fields<'gId' | 'uId'>) => request('g/getrole', signed(p)),
  getSettimetype: (p: Fields<'gId' | 'uId' | 'zId' | 'type'>) =>
    request('z/Settimetype', signed(p)),
}
