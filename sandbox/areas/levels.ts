/*
 * Serves the experience range of each level, built once at load. A range ends one point below the
 * start of the next, so ranges never overlap; the last row therefore also needs
 * `levelStart(highestLevel + 1)`.
 */
import type { GradeRow } from '../../src/records'
import { highestLevel, levelStart } from '../accounts'
import type { Routes } from '../world'

const gradeList = Array.from({ length: highestLevel }, (_, index): GradeRow => {
  const level = index + 1
  return { level, exp_min: levelStart(level), exp_max: levelStart(level + 1) - 1 }
})

export const levels: Routes = {
  'u/gradelist': ({ player }) => ({ gradeList, user: player.record }),
}
