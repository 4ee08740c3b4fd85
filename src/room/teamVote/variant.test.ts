/*
 * Checks that the flagship's line-ups fill each room size, and that extra evil roles come from the
 * room's role set.
 */
import { expect, test } from 'vitest'
import { roleSet } from '@/store/modules/game/tables'
import { flagship } from './variant'

test('every game has as many roles as players', () => {
  const { lineUp, sizes } = flagship
  for (const players of sizes) {
    const { good, evil, servants } = lineUp(players, roleSet)
    expect(good.length + evil.length + servants).toBe(players)
  }
  expect(lineUp(10, roleSet).evil).toEqual([5, 4, 2, 6])
  // Of the listed entries, only 2 is kept.
  expect(lineUp(7, { 7: '99,2,x' }).evil).toEqual([5, 4, 2])
  expect(lineUp(5, {})).toEqual({ good: [1, 3], evil: [5, 4], servants: 1 })
})
