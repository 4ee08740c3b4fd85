/** A player whom the signed-in player follows, and who also follows the signed-in player. */
export interface Friend {
  /** The friend's public id (`tolvaneId`). */
  readonly user_id: number
  readonly avatar: string
  readonly name: string
  readonly sex: number | string
  readonly expLevelNum: number
  readonly charmLevelNum: number
  readonly signature: string
}
