/** Calls for the room with an automatic storyteller. */
import { requestChange, requestMove, request, quickRetry } from '@/server/request'
import { requestIM } from '@/server/request-IM'
import { type Fields, type Own, own, signed } from './call'
import { game } from './game'

export const gameC = {
  // Asks for the state with the normal timeout of 10 seconds, not the short one of moves.
  getOstravelStatus: (p: Own<'gId' | 'lastMId'>) => request('g/ostravelstatus', own(signed(p))),
  submitAction: game.submitAction,
  /** Requests what the player's role learns at night. */
  askRole: (p: Own<'gId' | 'actionType'>) =>
    request('g/submitaction', own(signed(p)), 'GET', quickRetry),
  // Uses the same path as `askRole`, but as a move: it times out early so that the player can try
  // again. No `sig` is added.
  skillSubmitAction: (p: Own<'gId' | 'actionType', 'ySeqId' | 'selectSeqId' | 'selectSeqIds'>) =>
    requestMove('g/submitaction', own(p)),
  // Sends the same request as `chat.sendGameChatMessage`.
  sendGameChatMessage: (p: Own<'gId' | 'receiver_id' | 'talk_type' | 'text'>) =>
    requestIM('api/v1/talk/message/gameText', own(signed(p)), 'POST'),
  closegame: (p: Fields<'gId'>) => requestChange('g/closegame', signed(p)),
}
