import type { UserRecord } from './user'

interface Ranked {
  /** The player's `tolvaneId`. */
  readonly user_id: number
  readonly nick_name: string
  readonly portrait: string
  readonly charm_total?: number
}

export interface RankEntry extends Ranked {
  readonly game_count?: number
}

export interface RankSelf extends Ranked {
  /** "未上榜" if the player isn't in the ranking, otherwise e.g. "第3名". */
  readonly position_desc: string
  readonly week_game_count?: number
  readonly total_game_count?: number
}

export interface RankReply {
  /** Best first. */
  readonly rankList: readonly RankEntry[]
  readonly currentUser: RankSelf
}

/** A level, with the experience at its beginning and at its end. */
export interface GradeRow {
  readonly level: number
  readonly exp_min: number
  readonly exp_max: number
}

export interface GradeReply {
  readonly gradeList: readonly GradeRow[]
  readonly user: UserRecord
}
