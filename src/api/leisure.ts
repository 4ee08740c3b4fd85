/** Calls for the lobby of the party rooms. */
import { requestOnce } from '@/server/once'
import { request } from '@/server/request'
import { type Own, own, signed, sourced } from './call'

export const leisure = {
  Amuseroomlist: (p: Own<'page' | 'firendStatus'>) =>
    request('z/Amuseroomlist', own(sourced(signed(p)))),
  Createamuse: (p: Own<'roomName' | 'roomTag' | 'roomPic'>) =>
    requestOnce('z/Createamuse', own(signed(p))),
}
