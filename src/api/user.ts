/*
 * Sends the calls for sign-in, the account, the profile, rewards and reports about players.
 * Sign-in calls use `Fields` without `own`, since no account key may be stored yet, while calls
 * for a signed-in player add it. `requestOnce` and `requestReward` keep the `requestId` of an
 * unanswered request when it is repeated, so they serve codes, account changes and bonuses.
 */
import type { ApiReply, UserLists } from '@/records'
import { requestOnce, requestReward } from '@/server/once'
import { requestChange, request, quickRetry } from '@/server/request'
import { type Fields, type Own, own, signed, sourced } from './call'
import type { LobbyAction } from './game'

export const user = {
  getVersion: () => request('sys/version', sourced(signed())),
  // The cast promises callers the profile's shape. Nothing checks the reply against it here.
  getUserInfo: (p: Own<'actionType' | 'yUId'>) =>
    request('u/userlistaction', own(signed(p)), 'POST', quickRetry) as Promise<
      ApiReply<UserLists['profile']>
    >,
  // A missing `uId` is replaced by the stored account key.
  getCoinNum: (uId?: string) => request('u/wallet', own(signed({ uId }))),
  sendCode: (p: Fields<'type' | 'areaCode' | 'telNum' | 'verifyCode' | 'deviceId' | 'deviceOs'>) =>
    requestOnce('sys/login', signed(p), 'POST'),
  getAuthCode: (p: Fields<'telNum' | 'areaCode'>) => requestOnce('sys/vcode', signed(p), 'POST'),
  // Passes `p` on without adding `sig`, unlike the other sign-in calls.
  authLogin: (p: Fields<'access_token' | 'openid' | 'deviceId' | 'deviceOs'>) =>
    requestChange('Sys/Onclicklogin', p),
  // `sourced` isn't used here: the caller must pass `appSource`, as for `qqLogin`.
  wechatLogin: (p: Fields<'code' | 'type' | 'deviceId' | 'deviceOs' | 'appSource'>) =>
    requestChange('sys/wxlogin', signed(p)),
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
  ) => requestChange('sys/qlogin', signed(p)),
  wehcatBindPhone: (
    p: Fields<
      'telNum' | 'verifyCode' | 'deviceId' | 'deviceOs',
      'type' | 'code' | 'openid' | 'qqOpenId'
    >,
  ) => requestOnce('sys/bindphone', signed(p)),
  bindWechat: (p: Own<never, 'code' | 'telNum' | 'verifyCode'>) =>
    requestChange('sys/bindwechat', own(signed(p))),
  getTXsig: (p: Own<'userid'>) => request('sys/tencentsig', own(signed(p))),
  getSysLogout: (p: Own = {}) => requestChange('sys/logout', own(signed(p)), 'POST'),
  loginoff: (p: Own<'telNum' | 'verifyCode' | 'reason'>) =>
    requestOnce('sys/loginoff', own(signed(p)), 'POST'),
  realIdCard: (p: Own<'realName' | 'idCard'>) => requestOnce('u/Idcard', own(signed(p))),
  setJuvenile: (p: Own<'pass' | 'rePass' | 'young_status'>) =>
    requestOnce('sync/youngpass', own(signed(p))),
  updateSex: (p: Own<'sex'>) => requestOnce('u/updatesex', own(signed(p))),
  upPosition: (p: Own<'longitude' | 'latitude' | 'positionAvailable'>) =>
    request('sync/position', own(signed(p))),
  getQrcode: () => request('sys/qrcode', sourced(signed()), 'POST'),
  getShareList: (p: Own = {}) => request('sys/fetchinvatelist', own(signed(p))),
  reportShare: (uId?: string) => requestChange('sync/share', own(signed({ uId }))),
  bindInviteCode: (p: Own<'inviteCode'>) => requestReward('U/bindInviteCode', own(signed(p))),
  reportBouns: (id: number) => requestReward('u/receivebonus', own(signed({ id }))),
  reportRegBouns: (id: number) => requestReward('u/Receiveregbonus', own(signed({ id }))),
  // Leaves `yUId` out altogether if it is missing or 0, so the request then names only the
  // player's own account.
  getMedalList: (yUId?: string | number) =>
    request('u/medallist', own(signed(yUId ? { yUId } : {}))),
  getRanklist: (p: Own<'type' | 'timeType'>) => request('s/ranklist', own(signed(p))),
  // `uid` and `uId` are different fields: the caller supplies the first, and `own` adds the second
  // from the storage.
  getAgoraToken: (p: Fields<'uid' | 'channelName'>) => request('sys/agoratoken', own(signed(p))),
  // Shares the path `fl/flaction` with `getBlackStatus` and with two calls in `game`. `actionType`
  // tells them apart, and only the lookup uses `request`.
  joinBlackList: (p: Own<'yUId', 'option' | 'type'> & { actionType: 'report' | 'black' }) =>
    requestChange('fl/flaction', own(p)),
  getBlackStatus: (p: Own<'yUId'> & { actionType: 'blackstatus' }) =>
    request('fl/flaction', own(p)),
  // Uses the same path as `game.roomAction`, but without `quickRetry`, and sends even a `search`
  // as a change.
  createRoom: (
    p: Own<never, 'fastType' | 'source' | 'gameType' | 'zType'> & { actionType: LobbyAction },
  ) => requestChange('z/zroomaction', own(signed(p))),
}
