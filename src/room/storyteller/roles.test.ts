/*
 * Checks the lookup at its borders: 1 and 22 are the ends of the role list, 102 stands for a whole
 * type, and 0 and 23 match nothing.
 */
import { expect, test } from 'vitest'
import { campJudgment } from './roles'

test.each([
  [1, { camp: 2, roleName: '小恶魔' }],
  [5, { camp: 2, roleName: '间谍' }],
  [6, { camp: 1, roleName: '酒鬼' }],
  [22, { camp: 1, roleName: '市长' }],
  [102, { camp: 2, roleName: '爪牙' }],
  [0, {}],
  [23, {}],
])('role %i has the side and name %o', (id, camp) => {
  expect(campJudgment(id)).toEqual(camp)
})
