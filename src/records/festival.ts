import type { Flag } from './reply'
import type { WheelPrize } from './gift'
import type { RechargeItem } from './shop'

/** A daily task that earns draws on the festival's wheel. */
export interface FestivalTask {
  readonly task_id: number | string
  readonly task_desc: string
  readonly reward_raffle_count: number
  readonly task_complete_status: Flag
  readonly task_receive_reward: Flag
}

export interface FestivalTasksReply {
  readonly taskList: readonly FestivalTask[]
}

export interface LuckyBagItem extends RechargeItem {
  readonly priceStr: string
}

export interface NewYearReply {
  readonly itemList: { readonly item: readonly LuckyBagItem[] }
  readonly surplusRaffleCount: number
}

export interface FestivalRaffleReply {
  readonly raffleList: readonly WheelPrize[]
}

export interface WheelItem {
  readonly id: number | string
  readonly name: string
  readonly thumb: string
}

/** Pictures and rules of a festival activity, as configured on the server. */
export interface ActivityConfig {
  readonly bgrond: string
  /** Background of the festival's wheel. Without it, no wheel is shown. */
  readonly turntable: string
  readonly fd_bg: string
  readonly button_task: string
  readonly button_raffle: string
  /** HTML */
  readonly activity_rules: string
}

export interface ActivityBagItem extends RechargeItem {
  readonly topStr: string
  readonly bottomStr: string
}

export interface BagContentEntry {
  readonly thumb: string
  readonly days: number
}

export interface TypeActivityReply {
  readonly activityConfig: Partial<ActivityConfig>
  readonly turnTableList: readonly WheelItem[]
  readonly itemList: { readonly item: readonly ActivityBagItem[] }
  /** Contents of each bag, by its `itemId`. */
  readonly buySuccessShow: Readonly<Record<string, readonly BagContentEntry[]>>
  readonly surplusRaffleCount: number
}
