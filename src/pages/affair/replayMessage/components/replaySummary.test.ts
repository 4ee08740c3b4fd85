/*
 * Checks the texts of a replay's summary: missions, assassination attempts and line-up. Seats
 * count from 0 in the data but from 1 in the texts, so seat 2 appears as 3号.
 */
import { expect, it } from 'vitest'
import type { TaskResult, TeamVoteReplay } from '@/records'
import { assassinationTexts, lineUpOf, missionsOf } from './replaySummary'

/**
 * An empty `team` gives a mission without any proposal.
 */
const mission = (isSuccess: number, team: string, failAgainstCount = 0): TaskResult => ({
  isSuccess,
  taskRound: 1,
  taskTeamNum: 3,
  failAgainstCount,
  taskResultString: '',
  records: team
    ? [
        {
          teamCaptainSeqId: '0',
          teamTeammateSeqId: team,
          teamAgreeSeqId: '0,1,2',
          teamAgainstSeqId: '',
          teamResult: '组队成功',
        },
      ]
    : [],
})
const camp = (...seats: [seat: number, role: number][]) => ({
  userNum: seats.length,
  user: seats.map(([seqId, selfRole]) => ({ userGame: { seqId, selfRole } })),
})

/**
 * Three servers' fields that the tests share; `goddesCheckList` says that seat 2 checked seat 5,
 * which then checked seat 0.
 */
const replay = (fields: object) =>
  ({
    gameResult: 1,
    niceUser: camp([0, 1], [1, 3], [3, 8], [4, 8]),
    badUser: camp([2, 2], [5, 5], [6, 4]),
    goddesCheckList: [2, 5, 0],
    ...fields,
  }) as unknown as TeamVoteReplay

it('lists the played missions with their teams, fail cards and goddess checks', () => {
  const taskResult = {
    1: mission(1, ''),
    2: mission(2, '0,2,4', 1),
    // An early assassination ended the game after this mission and its goddess check.
    3: mission(1, '0,1'),
    4: mission(0, ''),
  }
  // Mission 4 has neither a success nor a proposal, so it isn't listed. Mission 1 has no check,
  // because the first one follows mission 2.
  const missions = missionsOf(replay({ taskResult }))
  expect(missions.map(({ title, check }) => [title, check])).toEqual([
    ['第一个任务（）成功', ''],
    ['第二个任务（1，3，5）失败（1张坏票）', '3号女神验6号：坏人'],
    ['第三个任务（1，2）成功', '6号女神验1号：好人'],
  ])
  expect(missions[1].proposals[0]).toMatchObject({ captain: 1, result: '组队成功' })

  // Without role 2 among the bad players there is no goddess, even though the list of holders is
  // filled.
  const withoutBoss = replay({ taskResult, badUser: camp([5, 5], [6, 4]) })
  expect(missionsOf(withoutBoss).some(({ check }) => check)).toBe(false)
})

it('lists assassination attempts only if the game ended with one', () => {
  // Seat 0 is a real target and must not be taken for a missing one; the empty text means that
  // nobody was chosen.
  const killAttackList = [
    { launchAttackSeqId: 5, launchAttackRoleId: 5, acceptAttackSeqId: 0 },
    { launchAttackSeqId: 6, launchAttackRoleId: 4, acceptAttackSeqId: '' },
  ]
  expect(assassinationTexts(replay({ resType: 3, killAttackList }))).toEqual([
    '刺客（6号）选择了1号',
    '莫甘娜（7号）没有选择目标',
  ])
  expect(assassinationTexts(replay({ resType: 2, killAttackList }))).toEqual([])
})

it('shows the number of loyal servants if there are several', () => {
  // Four good players less Merlin and Percival leave two servants; with three players the number
  // is omitted.
  expect(lineUpOf(replay({}))).toEqual([
    '好人：梅林，派西维尔，忠臣×2',
    '坏人：黑老大、刺客、莫甘娜',
  ])
  expect(lineUpOf(replay({ niceUser: camp([0, 1], [1, 3], [3, 8]), badUser: undefined }))).toEqual([
    '好人：梅林，派西维尔，忠臣',
    '坏人：',
  ])
})
