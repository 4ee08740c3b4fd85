/*
 * Checks the table of night actions, with each row reduced to the names for the first night and
 * the one for later nights.
 */
import { expect, it } from 'vitest'
import type { ScriptRole } from '@/records'
import { actionRows } from './script'

const role = (name: string, actionOrder1?: number | string, actionOrder2?: number | string) =>
  ({
    roleId: name,
    roleTypeId: '4',
    name,
    skill: '',
    bgUrl: '',
    actionOrder1,
    actionOrder2,
  }) as ScriptRole

const shown = (roles: readonly ScriptRole[]) =>
  actionRows(roles).map(({ first, later }) => [first.map(({ name }) => name).join(), later?.name])

it('keeps empty places in the order of the first night, but not in that of later nights', () => {
  // Positions may be numbers or text; "0" and an empty text mean none. The highest first-night
  // position, 5, gives five rows.
  const roles = [
    role('a', 2, 9),
    role('b', '1', '3'),
    role('c', 2, 7),
    role('d', 5, '0'),
    role('e', '0', ''),
  ]
  expect(shown(roles)).toEqual([
    ['b', 'b'],
    ['a,c', 'c'],
    ['', 'a'],
    ['', undefined],
    ['d', undefined],
  ])
  // Text that isn't a number gives no position, but one empty row remains.
  expect(shown([role('x', 'soon')])).toEqual([['', undefined]])
})
