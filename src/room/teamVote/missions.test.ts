/*
 * Checks the helpers that turn mission records into seat numbers, results and texts. One builder
 * makes a vote record from two seat lists, the other turns short lists into numbered missions,
 * which go straight into the helpers.
 */
import { expect, test } from 'vitest'
import type { TaskResult, TaskResults, TeamVoteRecord } from '@/records'
import { goddessCheckText, lastPlayedMission, newestVoteTexts, seatNumbers } from './missions'

const proposal = (agree: string, against: string): TeamVoteRecord => ({
  teamCaptainSeqId: '0',
  teamTeammateSeqId: '0,1',
  teamAgreeSeqId: agree,
  teamAgainstSeqId: against,
  teamResult: '',
})

/**
 * Each argument is one mission: `isSuccess`, then its vote records from oldest to newest. The
 * index becomes `failAgainstCount`, so mission 3 has 2 fail cards.
 */
const missions = (...list: [isSuccess: number, ...TeamVoteRecord[]][]): TaskResults =>
  Object.fromEntries(
    list.map(([isSuccess, ...records], index): [number, TaskResult] => [
      index + 1,
      {
        isSuccess,
        records,
        taskRound: index + 1,
        taskTeamNum: 2,
        failAgainstCount: index,
        taskResultString: '',
      },
    ]),
  )

test('seat numbers count from 1 and are sorted', () => {
  expect(seatNumbers('9,1,3')).toEqual([2, 4, 10])
  expect(seatNumbers('0')).toEqual([1])
  expect(seatNumbers('')).toEqual([])
})

test('finds the last played mission, whatever the results before it', () => {
  expect(lastPlayedMission(missions([1], [1], [2], [0], [0]))).toEqual({
    round: 3,
    isSuccess: false,
    failures: 2,
  })
  expect(lastPlayedMission(missions([0], [0]))).toBeUndefined()
  expect(lastPlayedMission(null)).toBeUndefined()
})

// Mission 2 is the first unplayed one with votes, and its last record counts: '4,0,2' gives seats
// 1, 3 and 5.
test('shows the votes on the newest team of the current mission', () => {
  const played = proposal('0', '1')
  expect(
    newestVoteTexts(missions([1, played], [0, proposal('1', '0'), proposal('4,0,2', '3')])),
  ).toEqual(['1，3，5号玩家同意', '4号玩家反对'])
  expect(newestVoteTexts(missions([0, proposal('', '2,0')]))).toEqual(['1，3号玩家反对'])
  expect(newestVoteTexts(missions([1, played], [0, proposal('', '')]))).toEqual([])
})

// Mission 2 reads holders[0] and holders[1], so seat 3 checks seat 6. Missions 1 and 3 each lack
// one of the two.
test('describes a check with the goddess only for the mission before that check', () => {
  const holders = [2, 5]
  expect([1, 2, 3].map((mission) => goddessCheckText(holders, mission))).toEqual([
    '',
    '3号验6号,6号成为新的女神',
    '',
  ])
})
