/*
 * Checks the sheet in which a player votes on a nominee, driven by the store and fake timers.
 * Status 12000 opens it and 7000 ends the vote. Votes come from `storeVotes`, whose last nominee
 * is the current one, and `agree` returns what the tap has sent to the server.
 */
import { createPinia, setActivePinia } from 'pinia'
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { nextTick } from 'vue'
import { $API } from '@/api'
import type { SeatUser } from '@/records'
import { mountPanel } from '@/room/testPanel'
import { useGame } from '@/store'
import { fetchVotes } from './votes'
import VotePlayer from './votePlayer.vue'

vi.mock('@/kit', async (original) => ({ ...(await original<object>()), toast: vi.fn() }))

let panel: ReturnType<typeof mountPanel>
const sent: string[] = []

const seat = (seqId: number) =>
  ({ isEmpty: 0, isHost: 0, userBase: { tolvaneId: seqId }, userGame: { seqId } }) as SeatUser

/** Stores votes of this day, one for each nominee. */
const storeVotes = async (...nominees: readonly number[]) => {
  const list = { voteTrue: [], voteFalse: [] }
  const voteData = nominees.map((beVoteSeqId) => ({ beVoteSeqId, list }))
  useGame().setVoteRecordList([{ round: useGame().currentRound, voteData }])
  await nextTick()
}
const enter = async (phase: number) => {
  useGame().setGameStatus(phase)
  // The sheet opens a frame later.
  await vi.advanceTimersByTimeAsync(20)
}
const nominee = () => panel.page.querySelector('strong')!.textContent
const agree = async () => {
  const buttons = [...panel.page.querySelectorAll<HTMLElement>('footer button')]
  buttons.at(-1)?.click()
  await vi.advanceTimersByTimeAsync(600)
  // Empties the list as well, so each call returns only the votes sent since the last one.
  return sent.splice(0)
}

beforeEach(() => {
  vi.useFakeTimers()
  setActivePinia(createPinia())
  const game = useGame()
  // Days have even rounds: in an odd one, `todaysVotes` returns no votes.
  game.setCurrentRound(2)
  game.setGameUserList({ userNum: 4, user: [0, 1, 2, 3].map(seat) })
  vi.spyOn($API.game, 'submitAction').mockImplementation(async ({ vote, ySeqId }) => {
    sent.push(`${vote} for "${ySeqId}"`)
    return { error: { errno: 200, errmsg: '', usermsg: '' } }
  })
  panel = mountPanel(VotePlayer)
})
afterEach(() => {
  panel.unmount()
  vi.useRealTimers()
})

it('opens again for each vote, and shows no nominee before the server has sent one', async () => {
  await enter(12000)
  await storeVotes(3)
  // Seats count from 0 but are shown from 1, so seat 3 is player 4.
  expect(nominee()).toBe('4号玩家')
  expect(await agree()).toEqual(['1 for "3"'])
  expect(await agree()).toEqual([])

  await enter(7000)
  await enter(12000)
  // The store still ends with seat 3 from the last vote, which must not pass for the new nominee.
  // A vote is possible all the same, with an empty seat.
  expect(nominee()).toBe('')
  expect(await agree()).toEqual(['1 for ""'])
  await storeVotes(3, 0)
  expect(nominee()).toBe('1号玩家')
})

it('ignores late taps for the last vote, whose sheet was still open', async () => {
  const takesTaps = () => !panel.page.querySelector('.pane')
  await enter(12000)
  await storeVotes(3)
  await vi.advanceTimersByTimeAsync(500)
  await enter(7000)
  expect(takesTaps()).toBe(true)
  // The last vote ended just 20 ms ago, so a tap meant for it could land on this one. The `.pane`
  // element has to be there now.
  await enter(12000)
  expect(takesTaps()).toBe(false)
})

it('closes after a late status has reopened a vote that was over', async () => {
  await enter(12000)
  await storeVotes(3)
  await enter(7000)
  expect(nominee()).toBe('4号玩家')
  await enter(12000)
  await enter(7000)
  await vi.advanceTimersByTimeAsync(300)
  expect(panel.page.querySelector('.vote-player')).toBeNull()
})

it('shows the nominee if the votes arrive before the phase', async () => {
  await storeVotes(3, 1)
  await enter(12000)
  expect(nominee()).toBe('')
  vi.spyOn($API.chat, 'OstravelGameVoteDataRequest').mockResolvedValue({
    ...{ code: 200, message: '' },
    data: useGame().voteRecordList,
  })
  // The reply repeats the stored votes, but unlike `storeVotes`, `fetchVotes` also records the
  // phase in which it asked for them.
  await fetchVotes()
  await nextTick()
  expect([nominee(), await agree()]).toEqual(['2号玩家', ['1 for "1"']])
})

it('shows the nominee of the phase until the votes arrive', async () => {
  panel.unmount()
  panel = mountPanel(VotePlayer, { phaseNominee: 2 })
  await enter(12000)
  expect(nominee()).toBe('3号玩家')
  // Seat 1 from the votes replaces seat 2, which came with the phase.
  await storeVotes(1)
  expect(nominee()).toBe('2号玩家')
})

it('closes at the end of the vote, also for players who enter late', async () => {
  useGame().setPhaseLeft(4)
  await enter(12000)
  expect(panel.page.querySelector('.time')!.textContent).toBe('4')
  await vi.advanceTimersByTimeAsync(5500)
  expect(panel.page.querySelector('.vote-player')).toBeNull()
})

it('closes when the game ends', async () => {
  useGame().setStart(true)
  await enter(12000)
  // The phase remains 12000, so the sheet has to react to the end of the game itself.
  useGame().setStart(false)
  await vi.advanceTimersByTimeAsync(300)
  expect(panel.page.querySelector('.vote-player')).toBeNull()
})

it('after a sleep of the phone between two votes, the player can vote again', async () => {
  await enter(12000)
  await storeVotes(3)
  await agree()
  // No phase change is seen between the votes: the longer list is the only sign that a new one has
  // begun.
  await storeVotes(3, 1)
  expect([nominee(), await agree()]).toEqual(['2号玩家', ['1 for "1"']])
})

it('after a sleep of the phone until a vote on another day, its nominee is shown', async () => {
  await storeVotes(3, 1)
  await enter(12000)
  useGame().setCurrentRound(4)
  await nextTick()
  // The new day has one vote where the old one had two, so a new vote can't be recognized by a
  // growing list alone.
  await storeVotes(2)
  expect([nominee(), await agree()]).toEqual(['3号玩家', ['1 for "2"']])
})
