import type { Flag } from './reply'
import type { RechargeItem } from './shop'

export interface ContestPack extends Pick<RechargeItem, 'itemId' | 'productId' | 'name'> {
  readonly priceStr: string
}

export interface ContestReply {
  readonly userList: readonly {
    readonly portrait: string
    readonly nick_name: string
    readonly score: number | string
  }[]
  /** Two packs: the small one, then the big one. */
  readonly itemList: { readonly item: readonly ContestPack[] }
  /** The player's place; "999+" if the player isn't in the ranking. */
  readonly curUserRank: number | string
  readonly curUserScore: number | string
}

/** Rewards of one day after the first top-up. The servers may send the numbers as texts. */
export interface FirstTopUpDay {
  readonly id: number
  readonly name: string
  readonly coin_nums?: number | string
  readonly xh_nums?: number | string
  readonly fw_nums?: number | string
  readonly zj_nums?: number | string
  readonly xy_nums?: number | string
  readonly pc_nums?: number | string
  readonly hh_nums?: number | string
}

export interface FirstTopUpNotice {
  readonly item: Pick<RechargeItem, 'itemId' | 'productId'> & { readonly priceStr: string }
  /** Id of the day whose rewards can be claimed next. */
  readonly show_data_tag: number
  /** A list, or an object with the days' ids as keys. */
  readonly charge_bonus_list: readonly FirstTopUpDay[] | Readonly<Record<string, FirstTopUpDay>>
  readonly buy_status: Flag
}

/** One reward of the check-in pass. */
export interface SignBonusItem {
  readonly bonus_id: number
  /** 1 = diamonds. */
  readonly type: number | string
  readonly nums: number
  readonly relation_name: string
  readonly relation_source: string
  readonly receive_status: Flag
  readonly lock_status?: Flag
  /** 1 = the player gets the reward twice. */
  readonly double_status?: Flag
}

export interface SignBonusReply {
  readonly freeBonusList: readonly SignBonusItem[]
  readonly payBonusList: readonly SignBonusItem[]
  readonly winList: readonly string[]
}

export interface PassPack extends RechargeItem {
  readonly payStatus?: Flag
}

export interface PassPacksReply {
  readonly itemList: { readonly item: readonly PassPack[] }
}

/** Prizes in a paid lucky bag, each as a text, e.g. "心愿*1". */
export interface OrderResultReply {
  readonly extra: readonly string[]
}
