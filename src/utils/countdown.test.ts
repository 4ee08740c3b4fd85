/*
 * Checks `updateCountdown` against a fixed clock, so that exactly `left` ms remain.
 */
import { expect, test, vi } from 'vitest'
import { updateCountdown } from './countdown'

// 3_723_000 ms are 3723 s: 3600 + 2 * 60 + 3.
test.each([
  [1, '00:00:00'],
  [-5000, '00:00:00'],
  [3_723_000, '01:02:03'],
  [360_000_999, '100:00:00'],
])('%i ms are shown as %s', (left, text) => {
  vi.spyOn(Date, 'now').mockReturnValue(1_700_000_000_000)
  expect(updateCountdown(1_700_000_000_000 + left)).toBe(text)
})
