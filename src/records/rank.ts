import type { UserRecord } from './user'

interface Ranked {
  /** the public id */
  readonly user_id: number
  readonly nick_name: string
  readonly portrait: string
  readonly charm_total?: number
}

export interface RankEntry extends Ranked {
  readonly game_count?: number
}

export interface RankSelf extends Ranked {
  /** "未上榜", else like "第3名" */
  readonly position_desc: string
  readonly week_game_count?: number
  readonly total_game_count?: number
}

export interface RankReply {
  /** best first */
  readonly rankList: readonly RankEntry[]
  readonly currentUser: RankSelf
}

/** The experience that a level begins and ends with. */
export interface GradeRow {
  readonly level: number
  readonly exp_min: number
  readonly exp_max: number
}

export interface GradeReply {
  readonly gradeList: readonly GradeRow[]
  readonly user: UserRecord
}
