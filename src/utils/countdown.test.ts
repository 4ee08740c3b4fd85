import { expect, test, vi } from 'vitest'
import { campJudgment, updateCountdown } from './utils'

test.each([
  [1, { camp: 2, roleName: '小恶魔' }],
  [5, { camp: 2, roleName: '间谍' }],
  [6, { camp: 1, roleName: '酒鬼' }],
  [22, { camp: 1, roleName: '市长' }],
  [102, { camp: 2, roleName: '爪牙' }],
  [0, {}],
  [23, {}],
])('role %i belongs to %o', (id, camp) => {
  expect(campJudgment(id)).toEqual(camp)
})

test.each([
  [1, '00:00:00'],
  [-5000, '00:00:00'],
  [3_723_000, '01:02:03'],
  [360_000_999, '100:00:00'],
])('%i ms are left as %s', (left, text) => {
  vi.spyOn(Date, 'now').mockReturnValue(1_700_000_000_000)
  expect(updateCountdown(1_700_000_000_000 + left)).toBe(text)
})
