/** Calls for the room with an automatic storyteller. */
import type { AutoStorytellerReply, RoomActionReply } from '@/records'
import { request } from '@/server/request'
import { requestIM } from '@/server/request-IM'
import { type Fields, signed } from './call'

export const gameC = {
  getOstravelStatus: (p: Fields<'uId' | 'gId' | 'lastMId'>) =>
    request<AutoStorytellerReply>('g/ostravelstatus', signed(p)),
  submitAction: (p: Fields<'uId' | 'gId' | 'actionType' | 'yUId' | 'seqId'>) =>
    request<RoomActionReply>('g/submitaction', signed(p)),
  skillSubmitAction: (
    p: Fields<'uId' | 'gId' | 'actionType' | 'ySeqId' | 'selectSeqId' | 'selectSeqIds'>,
  ) => request('g/submitaction', p),
  sendGameChatMessage: (p: Fields<'uId' | 'gId' | 'receiver_id' | 'talk_type' | 'text'>) =>
    requestIM('api/v1/talk/message/gameText', signed(p), 'POST'),
  closegame: (p: Fields<'gId'>) => request('g/closegame', signed(p)),
}
