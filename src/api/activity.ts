/*
 * Sends the calls for shop lists, payment records, check-in bonuses, events and tasks. Parameters
 * are completed from the inside out: `signed` adds `sig`, `sourced` adds `appSource`, and `own`
 * adds the account key unless `uId` is set. These helpers write into the object that the caller
 * passed, so an object used for a second call keeps the `uId` of the first. The sender depends on
 * the effect: `request` for lookups, `requestChange` for changes, and `requestReward` for claims,
 * whose `requestId` stays the same until a reply arrives.
 */
import { requestReward } from '@/server/once'
import { requestChange, request } from '@/server/request'
import { type Fields, type Own, own, signed, sourced } from './call'

export const activity = {
  getCommonpic: () => request('sys/commonpic', signed()),
  // The default `{}` is created anew for each call, so fields written into it don't carry over to
  // the next one.
  getItemlist: (p: Own = {}) => request('mall/itemlist', own(sourced(signed(p)))),
  getChargerecord: (p: Own<'page' | 'pageNum'>) => request('fl/chargerecord', own(signed(p))),
  getDonaterecord: (p: Own<'page' | 'pageNum', 'type'>) =>
    request('fl/donaterecord', own(signed(p))),
  getWithdrawalinfo: (
    p: Own<'realName' | 'idCard' | 'telphone' | 'startDate' | 'endDate' | 'alipayAcount'>,
  ) => requestChange('u/Withdrawalinfo', own(signed(p))),
  getWithdrawal: (p: Own<'money', 'requestId'>) => requestChange('u/Withdrawal', own(signed(p))),
  getExchange: (p: Own<'exchangeCount', 'requestId'>) =>
    requestChange('u/Exchange', own(signed(p))),
  getSignin: (p: Own = {}) => requestReward('u/Signin', own(signed(p))),
  getSignbonuslist: (p: Own = {}) => request('u/signbonuslist', own(signed(p))),
  getWarorderlist: (p: Own = {}) => request('mall/warorderlist', own(sourced(signed(p)))),
  getSignwarorder: (p: Own<'bonus_id'>) => requestReward('u/signwarorder', own(signed(p))),
  getActivityresult: (p: Own<'orderId'>) => request('pay/activityresult', own(signed(p))),
  getFirstchargereceive: (p: Own<'id'>) => requestReward('mall/firstchargereceive', own(signed(p))),
  getSharebonus: (p: Own<never, 'id'> = {}) => requestChange('u/Sharebonus', own(signed(p))),
  // `Fields` doesn't offer `uId`, but `own` adds the stored account key all the same.
  getNewyeartypeactivity: (p: Fields<'id'>) =>
    request('g/Newyeartypeactivity', own(sourced(signed(p)))),
  getNewyeartyperaffle: (p: Own<'raffle_nums' | 'id', 'requestId'>) =>
    requestChange('g/Newyeartyperaffle', own(sourced(signed(p)))),
  getNewyearturntable: (p: Own = {}) => request('g/Newyearturntable', own(sourced(signed(p)))),
  getNewyearraffle: (p: Own<'raffle_nums', 'requestId'>) =>
    requestChange('g/Newyearraffle', own(signed(p))),
  getNewyeartasklist: (p: Own = {}) => request('task/Newyeartasklist', own(signed(p))),
  sharetaskreport: (p: Own = {}) => requestChange('task/Sharetaskreport', own(signed(p))),
  getTaskreceivereward: (p: Own<'taskId'>) =>
    requestReward('task/taskreceivereward', own(signed(p))),
  getMorvanti: (p: Own<'page' | 'pageNum' | 'type'>) =>
    request('mall/morvanti', own(sourced(signed(p)))),
}
