/*
 * Checks `wheelTurnTo`: prize 4 lies on segment 4, so 2 + 4/6 turns give 960 degrees in 4000 ms.
 */
import { expect, test } from 'vitest'
import { wheelTurnTo } from './luckyWheel'

test.each([
  [1, 720, 3000],
  [4, 960, 4000],
  [5, 1020, 4250],
  [6, 900, 3750],
])('prize %i turns the wheel by %i degrees in %i ms', (prize, degrees, duration) => {
  const spin = wheelTurnTo(prize)
  expect(spin.degrees).toBeCloseTo(degrees)
  expect(spin.duration).toBeCloseTo(duration)
})
