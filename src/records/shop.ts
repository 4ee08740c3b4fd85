import type { Flag } from './reply'
import type { UserAsset, UserRecord } from './user'

/** Something that is sold for real money. */
export interface RechargeItem {
  readonly itemId: number
  /** What Apple calls it; without it iPhones can't buy it. */
  readonly productId?: string
  readonly name?: string
  /** yuan */
  readonly price?: number
  readonly image?: string
  readonly activityStr?: string
}

/** The identity that the operator pays out to; numbers come masked. */
export interface WithdrawalInfo {
  readonly realName: string
  readonly idCard: string
  readonly telphone: string
  readonly startDate: string
  readonly endDate: string
  readonly alipayAcount: string
  /** 1 = the review was passed, 0 = it goes on */
  readonly examineStatus?: Flag
}

export interface ItemListReply {
  readonly itemList: { readonly item: readonly RechargeItem[] }
  readonly haveWithdrawalInfo: Flag
  readonly withdrawalInfo?: WithdrawalInfo
  readonly user: Pick<UserRecord, 'userAsset'>
}

/** A prepaid order as WeChat's payment service signs it for apps. */
export interface WeixinOrder {
  readonly appId: string
  readonly partnerId: string
  readonly prepayId: string
  readonly packageName: string
  readonly nonceStr: string
  readonly timeStamp: string | number
  readonly sign: string
}

/** What the provider's app is opened with; that of Alipay goes there as it is. */
export interface PayOrderReply {
  readonly orderId: string
  readonly weixin?: WeixinOrder
  readonly ali?: Readonly<Record<string, unknown>> | string
}

export interface PayVerifyReply {
  /** Missing when somebody else made the purchase. */
  readonly userAsset?: Pick<UserAsset, 'coinNum' | 'goldCoinNum' | 'charmNum'>
}

export const GoodsType = { activity: -1, none: 0, frame: 1, background: 4, prop: 7 } as const

export interface GoodsRecord {
  readonly goods_id: number | string
  readonly type: number | string
  readonly name: string
  readonly desc: string
  readonly goods_thumb: string
  /** The good itself: a frame's picture or animation, a background, a card. */
  readonly goods_resources: string
  /** Path of an animated frame under the app's own pictures, or the number of a background. */
  readonly goods_index: string
  readonly goods_price_7: number
  readonly goods_price_30: number
  readonly goods_price_forever: number
  readonly is_activity: Flag
  readonly activity_string: string
  readonly time_show: string
  readonly is_equip: Flag
  readonly nums?: number
}

export interface GoodsTypeEntry {
  readonly type: number | string
  readonly name: string
}

export interface GoodsTypesReply {
  readonly typeList: readonly GoodsTypeEntry[]
}

export interface GoodsListReply {
  readonly goodsList: readonly GoodsRecord[]
}

export interface BagReply {
  readonly bagList: readonly GoodsRecord[]
}

export interface ChargeRecord {
  readonly order_id: string | number
  readonly create_date: string
  readonly name: string
  /** 2 = a pack without gold diamonds */
  readonly type: number | string
  readonly buff_num: number
}

export interface ChargeRecordsReply {
  readonly chargeList: readonly ChargeRecord[]
}

/** A gift that the player sent or received, or another change of his charm. */
export interface DonateRecord {
  readonly donate_id: number
  readonly donate_date: string
  readonly show_user_name: string
  readonly gift_thumb: string
  readonly gift_name: string
  readonly gift_num: number
  readonly charm_num: number
  /** 1 = it was paid with gold diamonds, and its receiver got wealth */
  readonly wealth_status: Flag
  readonly gold_coin_num: number
}

export interface DonateRecordsReply {
  readonly charmList: readonly DonateRecord[]
  readonly totalPage: number
  readonly user: UserRecord
}
