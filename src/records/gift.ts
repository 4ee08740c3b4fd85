import type { ApiReply, Flag } from './reply'
import type { UserRecord } from './user'

/** A gift of the catalogue, or a row of the own bag. */
export interface GiftCatalogItem {
  readonly gift_id: number
  readonly name: string
  readonly pic_thumb: string
  /** location of the full-screen animation */
  readonly pic_url: string
  readonly isSvga: Flag
  /** path of the animation under the private document folder, from "/" */
  readonly picIndex: string
  readonly coin_num: number
  readonly gold_coin_num: number
  readonly is_gold_coin_gift: Flag
  readonly charm_num: number
  // bag rows
  readonly surplus_num?: number
  readonly time_show?: string
}

export interface GiftListReply extends ApiReply {
  readonly giftList: readonly GiftCatalogItem[]
  readonly user?: Pick<UserRecord, 'userAsset'>
}

export interface BalanceReply extends ApiReply {
  readonly coinNum: number
  readonly goldCoinNum: number
}
