/** Calls for the test panel. */
import { requestChange, request } from '@/server/request'
import { type Fields, type Own, own, signed } from './call'

export const gameTest = {
  // Add the player's `uId`: the server accepts this command only from players in the room.
  getClosegame: (p: Fields<'gId'>) => requestChange('g/closegame', own(signed(p))),
  getClosestage: (p: Own<'gId'>) => requestChange('g/closestage', own(signed(p))),
  getAddrobot: (p: Own<'gId'>) => requestChange('g/addrobot', own(signed(p))),
  getGetrole: (p: Own<'gId'>) => request('g/getrole', own(signed(p))),
  getSettimetype: (p: Own<'gId' | 'zId' | 'type'>) => request('z/Settimetype', own(signed(p))),
}
