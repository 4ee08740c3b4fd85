import { request } from '@/utils/request'
import { type Fields, signed } from './call'

export const gameTest = {
  getClosegame: (p: Fields<'gId'>) => request('g/closegame', signed(p)),
  getClosestage: (p: Fields<'gId' | 'uId'>) => request('g/closestage', signed(p)),
  getAddrobot: (p: Fields<'gId' | 'uId'>) => request('g/addrobot', signed(p)),
  getGetrole: (p: Fields<'gId' | 'uId'>) => request('g/getrole', signed(p)),
  getSettimetype: (p: Fields<'gId' | 'uId' | 'zId' | 'type'>) =>
    request('z/Settimetype', signed(p)),
}
