import type { Flag } from './reply'

/** A room in a lobby's list. Its fields have other names than those of `Zroom`. */
export interface RoomListItem {
  readonly zroom_id: number
  readonly game_id: number
  readonly game_type: number
  readonly ztype: number
  /** 1 = a game is running */
  readonly status: Flag
  readonly zroom_player_limit: number | string
  readonly player_num: number | string
  readonly roomPic: string
  readonly roomName: string
  readonly host_user_info: { readonly portrait: string; readonly nick_name: string }
  readonly hotPoint: number
  readonly userCount: number
}

export interface RoomListReply {
  readonly zroomList: readonly RoomListItem[]
}

/** A banner of the lobby. It has a link for each of the operator's apps: see `appSource`. */
export interface BannerEntry {
  readonly cover: string
  readonly tolvane_link_url: string
  readonly ostravel_link_url: string
  readonly acitivity_id?: number | ''
}

export interface BannerReply {
  readonly picList: readonly BannerEntry[]
}

/** The tournament that the lobby announces; {} if there is none. */
export interface ActivityRecord {
  readonly activityId?: number
  readonly activityName?: string
  readonly activityDueDate?: string
  readonly activityOtherTips?: string
  /** Address of the tournament's web page, with a query. */
  readonly activityUrl?: string
  /** Start of the tournament, in epoch ms. */
  readonly activityStartTimestamp?: number
}

export interface ActivityReply {
  readonly activityData: ActivityRecord
  readonly joinUserList: readonly { readonly portrait: string; readonly nick_name: string }[]
}
