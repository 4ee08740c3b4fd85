import type { BannerReply } from '@/records'
import { request } from '@/server/request'
import { type Fields, own, signed, sourced } from './call'

export const activity = {
  getCommonpic: () => request<BannerReply>('sys/commonpic', signed()),
  getItemlist: (p: Fields<'uId' | 'appSource'>) => request('mall/itemlist', signed(p)),
  getChargerecord: (p: Fields<'uId' | 'page' | 'pageNum'>) => request('fl/chargerecord', signed(p)),
  getDonaterecord: (p: Fields<'uId' | 'page' | 'pageNum' | 'type'>) =>
    request('fl/donaterecord', signed(p)),
  getWithdrawalinfo: (
    p: Fields<
      'uId' | 'realName' | 'idCard' | 'telphone' | 'startDate' | 'endDate' | 'alipayAcount'
    >,
  ) => request('u/Withdrawalinfo', signed(p)),
  getWithdrawal: (p: Fields<'uId' | 'money'>) => request('u/Withdrawal', signed(p)),
  getExchange: (p: Fields<'uId' | 'exchangeCount'>) => request('u/Exchange', signed(p)),
  getSignin: (p: Fields<'uId'>) => request('u/Signin', signed(p)),
  getSignbonuslist: (p: Fields<'uId'>) => request('u/signbonuslist', signed(p)),
  getWarorderlist: (p: Fields<'uId' | 'appSource'>) => request('mall/warorderlist', signed(p)),
  getSignwarorder: (p: Fields<'uId' | 'bonus_id'>) => request('u/signwarorder', signed(p)),
  getActivityresult: (p: Fields<'uId' | 'orderId'>) => request('pay/activityresult', signed(p)),
  getFirstchargereceive: (p: Fields<'uId' | 'id'>) => request('mall/firstchargereceive', signed(p)),
  getSharebonus: (p: Fields<'id' | 'uId'>) => request('u/Sharebonus', signed(p)),
  getNewyeartypeactivity: (p: Fields<'id'>) =>
    request('g/Newyeartypeactivity', own(sourced(signed(p)))),
  getNewyeartyperaffle: (p: Fields<'uId' | 'raffle_nums' | 'id' | 'appSource'>) =>
    request('g/Newyeartyperaffle', signed(p)),
  getNewyearturntable: (p: Fields<'uId' | 'appSource'>) => request('g/Newyearturntable', signed(p)),
  getNewyearraffle: (p: Fields<'uId' | 'raffle_nums'>) => request('g/Newyearraffle', signed(p)),
  getNewyeartasklist: (p: Fields<'uId'>) => request('task/Newyeartasklist', signed(p)),
  sharetaskreport: (p: Fields<'uId'>) => request('task/Sharetaskreport', signed(p)),
  getTaskreceivereward: (p: Fields<'uId' | 'taskId'>) =>
    request('task/taskreceivereward', signed(p)),
  getMorvanti: (p: Fields<'uId' | 'page' | 'pageNum' | 'appSource' | 'type'>) =>
    request('mall/morvanti', signed(p)),
}
