import type { SignIn, TalkItem } from '@/records'
import { requestIM } from '@/server/request-IM'
import { type Fields, signed } from './call'

export const chat = {
  serveGetTalkList: (p: Fields<'uId'>) => requestIM('api/v1/talk/list', p),
  ServeTalkRecords: (p: Fields<'uId' | 'record_id' | 'receiver_id' | 'talk_type' | 'limit'>) =>
    requestIM('api/v1/talk/records', p),
  createChat: (p: Fields<'uId' | 'receiver_id' | 'talk_type'>) =>
    requestIM<TalkItem>('api/v1/talk/create', p, 'POST'),
  getSendUserChat: (p: Fields<'uId' | 'receiver_id' | 'talk_type' | 'text'>) =>
    requestIM('api/v1/talk/message/text', p, 'POST'),
  sendImg: (p: Fields<'uId' | 'receiver_id' | 'talk_type' | 'image'>) =>
    requestIM('api/v1/talk/message/images', p, 'POST'),
  sendInvitation: (p: Fields<'uId' | 'receiver_id' | 'talk_type' | 'game_id'>) =>
    requestIM('api/v1/talk/message/invite', p, 'POST'),
  sendGift: (p: Fields<'uId' | 'receiver_id' | 'talk_type' | 'gift_id' | 'gift_count'>) =>
    requestIM('api/v1/talk/message/gift', p, 'POST'),
  clearUnread: (p: Fields<'uId' | 'receiver_id' | 'talk_type'>) =>
    requestIM('api/v1/talk/unread/clear', p, 'POST'),
  deleteTalklist: (p: Fields<'uId' | 'list_id'>) => requestIM('api/v1/talk/delete', p, 'POST'),
  getFriendLists: (p: Fields<'uId'>) => requestIM('api/v1/contact/friendList', p),
  detail: (p: Fields<'uId' | 'group_id'>) => requestIM('api/v1/group/detail', p),
  getGameChatList: (p: Fields<'uId' | 'gId'>) => requestIM('api/v1/talk/gameList', signed(p)),
  getGameChatRecords: (
    p: Fields<'uId' | 'gId' | 'talk_type' | 'receiver_id' | 'record_id' | 'limit'>,
  ) => requestIM('api/v1/records/gameRecords', signed(p)),
  sendGameChatMessage: (p: Fields<'uId' | 'gId' | 'receiver_id' | 'talk_type' | 'text'>) =>
    requestIM('api/v1/talk/message/gameText', signed(p), 'POST'),
  setGameChatRead: (p: Fields<'uId' | 'gId' | 'receiver_id' | 'talk_type'>) =>
    requestIM('api/v1/talk/game/unread/clear', signed(p), 'POST'),
  OstravelGameVoteDataRequest: (p: Fields<'gameId' | 'uId'>) =>
    requestIM('api/v1/ostravelgame/votedata', p),
  iosLogin: (p: Fields<'openid' | 'identityToken' | 'deviceId' | 'appSource'>) =>
    requestIM<SignIn>('api/v1/auth/authAppleLogin', p, 'POST'),
}
