/*
 * Sends the calls for talks, groups, friends and messages during a game through `requestIM`. Calls
 * that send, change or delete something pass `POST`, while lookups leave the method to the default
 * of `requestIM`. Except for the sign-in, `own` adds the account key to the caller's object. The
 * calls that take a `gId` also add `sig`.
 */
import { requestIM } from '@/server/request-IM'
import { type Fields, type Own, own, signed } from './call'

export const chat = {
  serveGetTalkList: (p: Own = {}) => requestIM('api/v1/talk/list', own(p)),
  ServeTalkRecords: (p: Own<'record_id' | 'receiver_id' | 'talk_type' | 'limit'>) =>
    requestIM('api/v1/talk/records', own(p)),
  createChat: (p: Own<'receiver_id' | 'talk_type'>) =>
    requestIM('api/v1/talk/create', own(p), 'POST'),
  getSendUserChat: (p: Own<'receiver_id' | 'talk_type' | 'text'>) =>
    requestIM('api/v1/talk/message/text', own(p), 'POST'),
  sendImg: (p: Own<'receiver_id' | 'talk_type' | 'image'>) =>
    requestIM('api/v1/talk/message/images', own(p), 'POST'),
  sendInvitation: (p: Own<'receiver_id' | 'talk_type' | 'game_id'>) =>
    requestIM('api/v1/talk/message/invite', own(p), 'POST'),
  sendGift: (p: Own<'receiver_id' | 'talk_type' | 'gift_id' | 'gift_count', 'requestId'>) =>
    requestIM('api/v1/talk/message/gift', own(p), 'POST'),
  clearUnread: (p: Own<'receiver_id' | 'talk_type'>) =>
    requestIM('api/v1/talk/unread/clear', own(p), 'POST'),
  deleteTalklist: (p: Own<'list_id'>) => requestIM('api/v1/talk/delete', own(p), 'POST'),
  getFriendLists: (p: Own = {}) => requestIM('api/v1/contact/friendList', own(p)),
  detail: (p: Own<'group_id'>) => requestIM('api/v1/group/detail', own(p)),
  getGameChatList: (p: Own<'gId'>) => requestIM('api/v1/talk/gameList', own(signed(p))),
  getGameChatRecords: (p: Own<'gId' | 'talk_type' | 'receiver_id' | 'record_id' | 'limit'>) =>
    requestIM('api/v1/records/gameRecords', own(signed(p))),
  sendGameChatMessage: (p: Own<'gId' | 'receiver_id' | 'talk_type' | 'text'>) =>
    requestIM('api/v1/talk/message/gameText', own(signed(p)), 'POST'),
  setGameChatRead: (p: Own<'gId' | 'receiver_id' | 'talk_type'>) =>
    requestIM('api/v1/talk/game/unread/clear', own(signed(p)), 'POST'),
  // Takes the game's id as `gameId`, unlike the calls above, which name it `gId`.
  OstravelGameVoteDataRequest: (p: Own<'gameId'>) =>
    requestIM('api/v1/ostravelgame/votedata', own(p)),
  // Passes `p` on as it is: neither `sig` nor an account key is added, and the caller has to
  // supply `appSource`.
  iosLogin: (p: Fields<'openid' | 'identityToken' | 'deviceId' | 'appSource'>) =>
    requestIM('api/v1/auth/authAppleLogin', p, 'POST'),
}
