/** Somebody whom the player follows and who follows him back. */
export interface Friend {
  /** the public id */
  readonly user_id: number
  readonly avatar: string
  readonly name: string
  readonly sex: number | string
  readonly expLevelNum: number
  readonly charmLevelNum: number
  readonly signature: string
}
