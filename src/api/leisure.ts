/** Calls for lounge rooms. */
import type { RoomListReply, RoomReply } from '@/records'
import { requestChange, request } from '@/server/request'
import { type Own, own, signed, sourced } from './call'

export const leisure = {
  Amuseroomlist: (p: Own<'page' | 'firendStatus'>) =>
    request<RoomListReply>('z/Amuseroomlist', own(sourced(signed(p)))),
  Createamuse: (p: Own<'roomName' | 'roomTag' | 'roomPic'>) =>
    requestChange<RoomReply>('z/Createamuse', own(signed(p))),
}
