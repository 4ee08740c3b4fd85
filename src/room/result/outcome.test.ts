/*
 * Checks the pure functions behind the result card and the result table, with the rules of one
 * team vote game. `result` passes raw fields through `received`, so flags that arrive as text are
 * covered too.
 */
import { expect, test } from 'vitest'
import { type GameOverRes, received } from '@/records'
import { teamVoteResult } from '@/room/teamVote/resultKind'
import { flagship } from '@/room/teamVote/variant'
import { campResults, isOwnMvp, levelProgress, ownOutcome } from './outcome'

const kind = teamVoteResult(flagship)
const result = (fields: object) => received<GameOverRes>(fields as never)

// In this game `gameResult` 1 means that good won, and 0 that evil won. A missing field gives "",
// not a defeat.
test.each([
  [{ gameResult: 1, bolSelfEvil: 0 }, 'success'],
  [{ gameResult: 0, bolSelfEvil: 1 }, 'success'],
  [{ gameResult: '1', bolSelfEvil: '0' }, 'success'],
  [{ gameResult: 0, bolSelfEvil: 0 }, 'fail'],
  [{ gameResult: 1, bolSelfEvil: 1 }, 'fail'],
  [{ gameResult: 1 }, ''],
  [{ bolSelfEvil: 0 }, ''],
])('%o: the result for the player is "%s"', (fields, outcome) => {
  expect(ownOutcome(kind, result(fields))).toBe(outcome)
})

// The spectator's seat -1 equals `niceMvpSeqId` -1, so comparing seats isn't enough: negative
// seats are refused first.
test.each([
  ['the evil MVP', { bolSelfEvil: 1, badMvpSeqId: 3, niceMvpSeqId: 0 }, 3, true],
  [
    'evil in the seat of the good MVP',
    { bolSelfEvil: 1, badMvpSeqId: 3, niceMvpSeqId: 0 },
    0,
    false,
  ],
  ['the good MVP in seat 0, flags as text', { bolSelfEvil: '0', niceMvpSeqId: '0' }, 0, true],
  ['a spectator', { bolSelfEvil: 0, niceMvpSeqId: -1 }, -1, false],
])('finds out who is MVP: %s', (_who, fields, seqId, isMvp) => {
  expect(isOwnMvp(result({ ...fields, user: { userGame: { seqId } } }))).toBe(isMvp)
})

test('the level bar stays between 0 and 1', () => {
  const bar = (experience: number, experienceFromLast: number | '', experienceToNext: number) =>
    levelProgress({ experience, experienceFromLast, experienceToNext })
  // (150 - 100) / (300 - 100) = 0.25, and 900 would give 4 without the upper limit.
  expect([bar(150, 100, 300), bar(100, 100, 300), bar(900, 100, 300)]).toEqual([0.25, 0, 1])
  // Equal bounds would divide by zero, and '' is not a number: both give 0.
  expect([bar(100, 100, 100), bar(100, '', 300), levelProgress()]).toEqual([0, 0, 0])
})

test('headings show the winner, and are empty if the winner is unknown', () => {
  const headings = (gameResult: unknown) =>
    campResults(kind, result({ gameResult })).map(({ heading }) => heading)
  expect(headings(1)).toEqual(['坏人阵营 失败', '好人阵营 胜利'])
  expect(headings(0)).toEqual(['坏人阵营 胜利', '好人阵营 失败'])
  expect(headings(undefined)).toEqual(['', ''])
})
