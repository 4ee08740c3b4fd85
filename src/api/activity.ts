import type {
  BannerReply,
  ChargeRecordsReply,
  ContestReply,
  DonateRecordsReply,
  FestivalRaffleReply,
  FestivalTasksReply,
  ItemListReply,
  NewYearReply,
  OrderResultReply,
  PassPacksReply,
  SignBonusReply,
  TypeActivityReply,
} from '@/records'
import { requestChange, request } from '@/server/request'
import { type Fields, type Own, own, signed, sourced } from './call'

export const activity = {
  getCommonpic: () => request<BannerReply>('sys/commonpic', signed()),
  getItemlist: (p: Own = {}) => request<ItemListReply>('mall/itemlist', own(sourced(signed(p)))),
  getChargerecord: (p: Own<'page' | 'pageNum'>) =>
    request<ChargeRecordsReply>('fl/chargerecord', own(signed(p))),
  getDonaterecord: (p: Own<'page' | 'pageNum', 'type'>) =>
    request<DonateRecordsReply>('fl/donaterecord', own(signed(p))),
  getWithdrawalinfo: (
    p: Own<'realName' | 'idCard' | 'telphone' | 'startDate' | 'endDate' | 'alipayAcount'>,
  ) => requestChange('u/Withdrawalinfo', own(signed(p))),
  getWithdrawal: (p: Own<'money'>) => requestChange('u/Withdrawal', own(signed(p))),
  getExchange: (p: Own<'exchangeCount'>) => requestChange('u/Exchange', own(signed(p))),
  getSignin: (p: Own = {}) => requestChange('u/Signin', own(signed(p))),
  getSignbonuslist: (p: Own = {}) => request<SignBonusReply>('u/signbonuslist', own(signed(p))),
  getWarorderlist: (p: Own = {}) =>
    request<PassPacksReply>('mall/warorderlist', own(sourced(signed(p)))),
  getSignwarorder: (p: Own<'bonus_id'>) => requestChange('u/signwarorder', own(signed(p))),
  getActivityresult: (p: Own<'orderId'>) =>
    request<OrderResultReply>('pay/activityresult', own(signed(p))),
  getFirstchargereceive: (p: Own<'id'>) => requestChange('mall/firstchargereceive', own(signed(p))),
  getSharebonus: (p: Own<never, 'id'> = {}) => requestChange('u/Sharebonus', own(signed(p))),
  getNewyeartypeactivity: (p: Fields<'id'>) =>
    request<TypeActivityReply>('g/Newyeartypeactivity', own(sourced(signed(p)))),
  getNewyeartyperaffle: (p: Own<'raffle_nums' | 'id'>) =>
    requestChange<FestivalRaffleReply>('g/Newyeartyperaffle', own(sourced(signed(p)))),
  getNewyearturntable: (p: Own = {}) =>
    request<NewYearReply>('g/Newyearturntable', own(sourced(signed(p)))),
  getNewyearraffle: (p: Own<'raffle_nums'>) =>
    requestChange<FestivalRaffleReply>('g/Newyearraffle', own(signed(p))),
  getNewyeartasklist: (p: Own = {}) =>
    request<FestivalTasksReply>('task/Newyeartasklist', own(signed(p))),
  sharetaskreport: (p: Own = {}) => requestChange('task/Sharetaskreport', own(signed(p))),
  getTaskreceivereward: (p: Own<'taskId'>) =>
    requestChange('task/taskreceivereward', own(signed(p))),
  getMorvanti: (p: Own<'page' | 'pageNum' | 'type'>) =>
    request<ContestReply>('mall/morvanti', own(sourced(signed(p)))),
}
