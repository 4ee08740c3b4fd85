/*
 * Checks the order, highlighting and Merlin marks of the assassination result, with each entry
 * flattened to a short line of text. The killer is the same in every case: role 5 in seat 6, with
 * a special entry.
 */
import { expect, test } from 'vitest'
import type { AttackMark } from '@/records'
import { assassinationResultEntries } from './assassinationResultEntries'

/**
 * Seat 0 is Merlin here: choosing it sets the accepted role to 1, and other targets get 8.
 */
const mark = (
  role: number,
  seat: number,
  target: number | '',
  attackPoint: number,
): AttackMark => ({
  launchAttackRoleId: role,
  launchAttackSeqId: seat,
  acceptAttackSeqId: target,
  acceptAttackRoleId: target === 0 ? 1 : 8,
  attackPoint,
})

const shown = (...marks: AttackMark[]) =>
  assassinationResultEntries(marks, { role: 5, seat: 6, hasSpecialEntry: true }).map(
    ({ role, seat, target, foundMerlin, isHighlighted }) =>
      [role, seat, target ?? '-', foundMerlin && 'merlin', isHighlighted && 'highlighted']
        .filter((part) => part !== false)
        .join(' '),
  )

// Highlighting compares with the first entry, not the maximum: once the killer's 5 points move to
// the front, the two choices with 10 lose it.
test.each([
  ['nobody chose', [], ['5 6 - highlighted']],
  ['the first choice has no points', [mark(4, 2, 0, 0)], ['5 6 - highlighted']],
  ['a single choice is listed alone', [mark(4, 2, 0, 10)], ['4 2 0 merlin highlighted']],
  [
    'the choice with the most points comes first',
    [mark(4, 2, 0, 10), mark(5, 6, 3, 100)],
    ['5 6 3 highlighted', '4 2 0 merlin'],
  ],
  [
    'the assassin comes first even with the fewest points',
    [mark(5, 6, 0, 5), mark(4, 2, 3, 10), mark(7, 1, 3, 10)],
    ['5 6 0 highlighted', '4 2 3', '7 1 3'],
  ],
  [
    'the assassin chose nobody in time',
    [mark(4, 2, 0, 10), mark(2, 1, 3, 10)],
    ['5 6 - highlighted', '4 2 0 merlin', '2 1 3'],
  ],
])('%s', (_case, marks, lines) => {
  expect(shown(...marks)).toEqual(lines)
})
