import type { Flag } from './reply'
import type { UserAsset, UserRecord } from './user'

/** An item that is sold for real money. */
export interface RechargeItem {
  readonly itemId: number
  /** Apple's id of the product. Without it, the item can't be bought on an iPhone. */
  readonly productId?: string
  readonly name?: string
  /** Price in yuan. */
  readonly price?: number
  readonly image?: string
  readonly activityStr?: string
}

/** The person to whom the operator pays out money. Phone and ID card numbers are partly hidden. */
export interface WithdrawalInfo {
  readonly realName: string
  readonly idCard: string
  readonly telphone: string
  readonly startDate: string
  readonly endDate: string
  readonly alipayAcount: string
  /** 1 = approved, 0 = still being checked. */
  readonly examineStatus?: Flag
}

export interface ItemListReply {
  readonly itemList: { readonly item: readonly RechargeItem[] }
  readonly haveWithdrawalInfo: Flag
  readonly withdrawalInfo?: WithdrawalInfo
  readonly user: Pick<UserRecord, 'userAsset'>
}

/** A prepaid order that WeChat's payment service has signed for the app. */
export interface WeixinOrder {
  readonly appId: string
  readonly partnerId: string
  readonly prepayId: string
  readonly packageName: string
  readonly nonceStr: string
  readonly timeStamp: string | number
  readonly sign: string
}

/** Data with which the payment app is opened. `ali` is passed on to Alipay unchanged. */
export interface PayOrderReply {
  readonly orderId: string
  readonly weixin?: WeixinOrder
  readonly ali?: Readonly<Record<string, unknown>> | string
}

export interface PayVerifyReply {
  /** Missing if another player made the purchase. */
  readonly userAsset?: Pick<UserAsset, 'coinNum' | 'goldCoinNum' | 'charmNum'>
}

export const GoodsType = { activity: -1, none: 0, frame: 1, background: 4, prop: 7 } as const

export interface GoodsRecord {
  readonly goods_id: number | string
  readonly type: number | string
  readonly name: string
  readonly desc: string
  readonly goods_thumb: string
  /** Address of the full picture or animation of an avatar frame, a background or a card. */
  readonly goods_resources: string
  /** Path of an animated avatar frame below `/static/static1`, or number of a background. */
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
  /** 2 = a pack without gold diamonds. */
  readonly type: number | string
  readonly buff_num: number
}

export interface ChargeRecordsReply {
  readonly chargeList: readonly ChargeRecord[]
}

/** A gift that the player has sent or received. */
export interface DonateRecord {
  readonly donate_id: number
  readonly donate_date: string
  readonly show_user_name: string
  readonly gift_thumb: string
  readonly gift_name: string
  readonly gift_num: number
  readonly charm_num: number
  /** 1 = paid with gold diamonds, so the receiver also got wealth points. */
  readonly wealth_status: Flag
  readonly gold_coin_num: number
}

export interface DonateRecordsReply {
  readonly charmList: readonly DonateRecord[]
  readonly totalPage: number
  readonly user: UserRecord
}
