/** Calls for the room with an automatic storyteller. */
import { longPatience, requestChange, requestMove, request } from '@/server/request'
import { requestIM } from '@/server/request-IM'
import { type Fields, type Own, own, signed } from './call'
import { game } from './game'

export const gameC = {
  /** Whoever polls knows when an answer is lost: a slow line must not show an empty room. */
  getOstravelStatus: (p: Own<'gId' | 'lastMId'>) =>
    request('g/ostravelstatus', own(signed(p)), 'GET', longPatience),
  submitAction: game.submitAction,
  /** What a role learns at night. */
  askRole: (p: Own<'gId' | 'actionType'>) => request('g/submitaction', own(signed(p))),
  skillSubmitAction: (p: Own<'gId' | 'actionType', 'ySeqId' | 'selectSeqId' | 'selectSeqIds'>) =>
    requestMove('g/submitaction', own(p)),
  sendGameChatMessage: (p: Own<'gId' | 'receiver_id' | 'talk_type' | 'text'>) =>
    requestIM('api/v1/talk/message/gameText', own(signed(p)), 'POST'),
  closegame: (p: Fields<'gId'>) => requestChange('g/closegame', signed(p)),
}
