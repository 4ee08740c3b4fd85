import type { Flag } from './reply'
import type { UserRecord } from './user'

/** A gift in the shop or in the player's bag. */
export interface GiftCatalogItem {
  readonly gift_id: number
  readonly name: string
  readonly pic_thumb: string
  /** Address of the full-screen animation. */
  readonly pic_url: string
  readonly isSvga: Flag
  /** Path of the animation in the phone's download folder `_doc`, beginning with "/". */
  readonly picIndex: string
  readonly coin_num: number
  readonly gold_coin_num: number
  readonly is_gold_coin_gift: Flag
  readonly charm_num: number
  // only in the bag
  readonly surplus_num?: number
  readonly time_show?: string
}

/** Entry in a request that sends gifts: gifts of one type for one receiver. */
export interface GiftSendEntry {
  readonly uId: string
  /** The receiver's `tolvaneId`. */
  readonly yUId: number | string
  /** 0 = not in a room. */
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

/** A recent winner at the lucky wheel, as two lines of text. */
export interface WheelWinner {
  readonly up: string
  readonly down: string
}

export interface WheelReply {
  readonly winList: readonly WheelWinner[]
  /** Seconds left of the lucky burst, in which rare prizes are more likely; 0 = none. */
  readonly rampageEndSec: number
  readonly curRampagePoint: number
}

export interface WheelPrize {
  /** Number of the prize's field on the wheel. The lucky wheel has the fields 1 to 6. */
  readonly id: number
  readonly thumb: string
  readonly count: number
}

export interface RaffleReply {
  readonly raffleList: readonly WheelPrize[]
  readonly rampageEndSec: number
  readonly curRampagePoint: number
}
