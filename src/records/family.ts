import type { Flag } from './reply'

interface Portrait {
  readonly portrait: string
}

export interface Family {
  readonly family_id: number
  readonly family_name: string
  readonly family_level: number
  readonly family_desc: string
  readonly family_image?: string
  /** Name of the family's leader. */
  readonly nick_name: string
  readonly member_count: number
  readonly max_member_count: number
  readonly family_day_activation: number
  readonly family_rank: number
  readonly family_experience: number
  readonly family_experience_next: number
  /** Experience that the player has earned for the family. */
  readonly user_contribution?: number
  readonly family_master_member: readonly Portrait[]
  readonly family_medal: readonly Portrait[]
  readonly wait_examine_nums: number
  readonly can_control: Flag
  readonly cur_user_canjoin: Flag
  readonly show_signin_pop: Flag
  /** 1 = applicants join without a review */
  readonly is_examine: Flag
  readonly auto_invite: Flag
  readonly elder_limit_level: number
}

export interface FamilyReply {
  readonly familyInfo: Family
}

/** A family in a list. */
export interface FamilyItem extends Portrait {
  readonly family_id: number
  readonly family_name: string
  readonly exp_level_num: number
  readonly nick_name: string
  readonly member_count: number
  readonly max_member_count: number
  /** 1 = the player has applied to join. */
  readonly is_join: Flag
}

export interface FamilyListReply {
  readonly familyList: readonly FamilyItem[]
}

export const FamilyRole = { leader: 1, viceLeader: 2, member: 3 } as const

export interface FamilyMember extends Portrait {
  readonly user_id: number
  readonly nick_name: string
  readonly sex: number
  readonly exp_level_num: number
  readonly role_id: number
  /** 1 = the member is in a public room. The room may be full, or a game may be running there. */
  readonly can_track: Flag
}

export interface FamilyMembersReply {
  readonly memberList: readonly FamilyMember[]
}

export interface FamilyApplication extends Portrait {
  readonly examine_id: number
  readonly nick_name: string
  readonly sex: number
  readonly exp_level_num: number
}

export interface FamilyApplicationsReply {
  readonly applyList: readonly FamilyApplication[]
}

export interface RankedFamily {
  readonly family_image: string
  readonly family_name: string
  readonly total_activation_count: number
}

export interface FamilyRankReply {
  readonly rankList: readonly RankedFamily[]
  /** The family that the request names, and its place; missing if it isn't in the ranking. */
  readonly curFamilyData?: RankedFamily
  readonly curFamilyRank?: number | string
}

export interface FamilyTask {
  readonly task_name: string
  readonly task_complete_status: number
  readonly task_need_degree: number
  readonly reward_diamonds: number
  readonly reward_charm: number
  readonly task_receive_reward: Flag
  /** Number of the page or dialog in which the player can do the task; 0 = none. */
  readonly task_router?: number
}

export interface FamilyTasksReply {
  readonly taskList: readonly FamilyTask[]
}

/** A chest that the player can open after earning enough activity points today. */
export interface ActivityBox {
  readonly boxId: number
  readonly activityNums: number
  readonly rewardDiamonds: number
  readonly rewardStatus: Flag
}

export interface ActivityBoxesReply {
  readonly boxList: readonly ActivityBox[]
  readonly userActivity: number
}
