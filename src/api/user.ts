import type {
  InviteCodeReply,
  MedalListReply,
  ProfileReply,
  RoomReply,
  SignInReply,
  VersionReply,
  VoiceTokenReply,
  WalletReply,
} from '@/records'
import { request } from '@/server/request'
import { type Fields, own, signed, sourced } from './call'

export const user = {
  getVersion: () => request<VersionReply>('sys/version', sourced(signed())),
  getUserInfo: (p: Fields<'actionType' | 'yUId' | 'uId'>) =>
    request<ProfileReply>('u/userlistaction', signed(p), 'POST'),
  getCoinNum: (uId: string) => request<WalletReply>('u/wallet', signed({ uId })),
  sendCode: (p: Fields<'type' | 'areaCode' | 'telNum' | 'verifyCode' | 'deviceId' | 'deviceOs'>) =>
    request<SignInReply>('sys/login', signed(p), 'POST'),
  getAuthCode: (p: Fields<'telNum' | 'areaCode'>) => request('sys/vcode', signed(p), 'POST'),
  authLogin: (p: Fields<'access_token' | 'openid' | 'deviceId' | 'deviceOs'>) =>
    request('Sys/Onclicklogin', p),
  wechatLogin: (p: Fields<'code' | 'type' | 'deviceId' | 'deviceOs' | 'appSource'>) =>
    request<SignInReply>('sys/wxlogin', signed(p)),
  qqLogin: (
    p: Fields<
      | 'openId'
      | 'nickname'
      | 'headimgurl'
      | 'gender_type'
      | 'accessToken'
      | 'deviceOs'
      | 'deviceId'
      | 'appSource'
    >,
  ) => request<SignInReply>('sys/qlogin', signed(p)),
  wehcatBindPhone: (
    p: Fields<
      'telNum' | 'verifyCode' | 'deviceId' | 'deviceOs' | 'type' | 'code' | 'openid' | 'qqOpenId'
    >,
  ) => request<SignInReply>('sys/bindphone', signed(p)),
  bindWechat: (p: Fields<'uId' | 'code' | 'telNum' | 'verifyCode'>) =>
    request('sys/bindwechat', signed(p)),
  getTXsig: (p: Fields<'uId' | 'userid'>) => request('sys/tencentsig', signed(p)),
  getSysLogout: (p: Fields<'uId'>) => request('sys/logout', signed(p), 'POST'),
  loginoff: (p: Fields<'uId' | 'telNum' | 'verifyCode' | 'reason'>) =>
    request('sys/loginoff', signed(p), 'POST'),
  realIdCard: (p: Fields<'uId' | 'realName' | 'idCard'>) => request('u/Idcard', signed(p)),
  setJuvenile: (p: Fields<'uId' | 'pass' | 'rePass' | 'young_status'>) =>
    request('sync/youngpass', signed(p)),
  updateSex: (p: Fields<'uId' | 'sex'>) => request('u/updatesex', signed(p)),
  upPosition: (p: Fields<'uId' | 'longitude' | 'latitude' | 'positionAvailable'>) =>
    request('sync/position', signed(p)),
  getQrcode: () => request('sys/qrcode', sourced(signed()), 'POST'),
  getShareList: (p: Fields<'uId'>) => request('sys/fetchinvatelist', signed(p)),
  reportShare: (uId: string) => request('sync/share', signed({ uId })),
  bindInviteCode: (p: Fields<'uId' | 'inviteCode'>) =>
    request<InviteCodeReply>('U/bindInviteCode', signed(p)),
  reportBouns: (id: number) => request('u/receivebonus', own(signed({ id }))),
  reportRegBouns: (id: number) => request('u/Receiveregbonus', own(signed({ id }))),
  getMedalList: (yUId?: string | number) =>
    request<MedalListReply>('u/medallist', own(signed(yUId ? { yUId } : {}))),
  getRanklist: (p: Fields<'uId' | 'type' | 'timeType'>) => request('s/ranklist', signed(p)),
  getAgoraToken: (p: Fields<'uid' | 'channelName'>) =>
    request<VoiceTokenReply>('sys/agoratoken', own(signed(p))),
  joinBlackList: (p: Fields<'uId' | 'yUId' | 'actionType' | 'option'>) => request('fl/flaction', p),
  getBlackStatus: (p: Fields<'uId' | 'yUId' | 'actionType'>) => request('fl/flaction', p),
  createRoom: (p: Fields<'uId' | 'actionType' | 'fastType' | 'source' | 'gameType' | 'zType'>) =>
    request<RoomReply>('z/zroomaction', signed(p)),
}
