import type { UserRecord } from '@/records'

export interface Progress {
  readonly num: number
  /** Points at which the next level begins. */
  readonly next: number
}

export const levelOf = ({ userOutcome }: UserRecord): Progress => ({
  num: Number(userOutcome.experience),
  next: Number(userOutcome.experienceToNext),
})

export const charmOf = ({ userAsset }: UserRecord): Progress => ({
  num: Number(userAsset.charmNum),
  next: Number(userAsset.charmToNext),
})

/** Returns the player's points in percent of `next`; "0.00" if there is no next level. */
export const percentOf = ({ num, next }: Progress) =>
  (next > 0 ? Math.min(100, (num / next) * 100) : 0).toFixed(2)
