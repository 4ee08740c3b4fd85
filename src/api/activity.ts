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
import { payingPatience, request } from '@/server/request'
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
  ) => request('u/Withdrawalinfo', own(signed(p))),
  getWithdrawal: (p: Own<'money'>) =>
    request('u/Withdrawal', own(signed(p)), 'GET', payingPatience),
  getExchange: (p: Own<'exchangeCount'>) =>
    request('u/Exchange', own(signed(p)), 'GET', payingPatience),
  getSignin: (p: Own = {}) => request('u/Signin', own(signed(p))),
  getSignbonuslist: (p: Own = {}) => request<SignBonusReply>('u/signbonuslist', own(signed(p))),
  getWarorderlist: (p: Own = {}) =>
    request<PassPacksReply>('mall/warorderlist', own(sourced(signed(p)))),
  getSignwarorder: (p: Own<'bonus_id'>) => request('u/signwarorder', own(signed(p))),
  getActivityresult: (p: Own<'orderId'>) =>
    request<OrderResultReply>('pay/activityresult', own(signed(p))),
  getFirstchargereceive: (p: Own<'id'>) => request('mall/firstchargereceive', own(signed(p))),
  getSharebonus: (p: Own<never, 'id'> = {}) => request('u/Sharebonus', own(signed(p))),
  getNewyeartypeactivity: (p: Fields<'id'>) =>
    request<TypeActivityReply>('g/Newyeartypeactivity', own(sourced(signed(p)))),
  getNewyeartyperaffle: (p: Own<'raffle_nums' | 'id'>) =>
    request<FestivalRaffleReply>(
      'g/Newyeartyperaffle',
      own(sourced(signed(p))),
      'GET',
      payingPatience,
    ),
  getNewyearturntable: (p: Own = {}) =>
    request<NewYearReply>('g/Newyearturntable', own(sourced(signed(p)))),
  getNewyearraffle: (p: Own<'raffle_nums'>) =>
    request<FestivalRaffleReply>('g/Newyearraffle', own(signed(p)), 'GET', payingPatience),
  getNewyeartasklist: (p: Own = {}) =>
    request<FestivalTasksReply>('task/Newyeartasklist', own(signed(p))),
  sharetaskreport: (p: Own = {}) => request('task/Sharetaskreport', own(signed(p))),
  getTaskreceivereward: (p: Own<'taskId'>) => request('task/taskreceivereward', own(signed(p))),
  getMorvanti: (p: Own<'page' | 'pageNum' | 'type'>) =>
    request<ContestReply>('mall/morvanti', own(sourced(signed(p)))),
}
