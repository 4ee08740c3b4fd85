/** Calls for lounge rooms. */
import { request } from '@/server/request'
import { type Fields, signed } from './call'

export const leisure = {
  Amuseroomlist: (p: Fields<'uId' | 'appSource' | 'page' | 'firendStatus'>) =>
    request('z/Amuseroomlist', signed(p)),
  Createamuse: (p: Fields<'uId' | 'roomName' | 'roomTag' | 'roomPic'>) =>
    request('z/Createamuse', signed(p)),
}
