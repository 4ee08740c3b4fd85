import type { Flag } from './reply'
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

/** One entry of a batch of gifts. */
export interface GiftSendEntry {
  readonly uId: string
  /** the receiver's `tolvaneId` */
  readonly yUId: number | string
  /** 0 outside of rooms */
  readonly gId: number | string
  readonly giftId: number
  readonly giftCount: number
  /** 1 = bought, 2 = from the bag */
  readonly giftType: 1 | 2
}

export interface GiftListReply {
  readonly giftList: readonly GiftCatalogItem[]
  readonly user: Pick<UserRecord, 'userAsset'>
}

export interface BalanceReply {
  readonly coinNum: number
  readonly goldCoinNum: number
}

/** A player who has lately won something at the wheel, in two lines. */
export interface WheelWinner {
  readonly up: string
  readonly down: string
}

export interface WheelReply {
  readonly winList: readonly WheelWinner[]
  /** Seconds for which the luck burst still lasts; 0 = none. */
  readonly rampageEndSec: number
  readonly curRampagePoint: number
}

export interface WheelPrize {
  /** 1 to 6 */
  readonly id: number
  readonly thumb: string
  readonly count: number
}

export interface RaffleReply {
  readonly raffleList: readonly WheelPrize[]
  readonly rampageEndSec: number
  readonly curRampagePoint: number
}
