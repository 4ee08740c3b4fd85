/*
 * Tests the game store through its public setters and getters, with one case for the user store.
 * Each test starts with empty storage, a new pinia and a fake clock. Replacing pinia within a test
 * while keeping the storage imitates a restart of the app: only persisted state comes back.
 */
import { createPinia, setActivePinia } from 'pinia'
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest'
import { watch } from 'vue'
import { storage } from '@/kit'
import type { SeatList } from '@/records'
import { useGame, useUser } from '@/store'

/**
 * Builds just the parts of a seat list that the tests read; the cast hides the other fields. Seats
 * are numbered from 0 here.
 */
const seats = (names: readonly string[]) =>
  ({
    userNum: names.length,
    user: names.map((nickName, seqId) => ({ userBase: { nickName }, userGame: { seqId } })),
  }) as unknown as SeatList

beforeEach(() => {
  vi.useFakeTimers()
  // Must come before a store is created, because persisted fields read the storage only at
  // creation.
  storage.clear()
  setActivePinia(createPinia())
})
afterEach(() => void vi.useRealTimers())

it('the store keeps the old objects for everything that a reply did not change', () => {
  const game = useGame()
  game.setGameUserList(seats(['a', 'b']))
  // Kept to compare by identity: `toBe` fails if an equal write replaces the object.
  const before = game.gameUserList
  game.setGameUserList(seats(['a', 'b']))
  expect(game.gameUserList).toBe(before)
  game.setGameUserList(seats(['a', 'c']))
  expect(game.gameUserList.user[0]).toBe(before.user[0])
  expect(game.gameUserList.user[1].userBase.nickName).toBe('c')
})

it.each([
  ['sound', () => useGame().gameCBgAudioArray, () => useGame().setGameCBgAudioArray([{} as never])],
  ['offer', () => useGame().haveMatchRoomData, () => useGame().setHaveMatchRoomData({} as never)],
  ['notice', () => useUser().PushNoticeConetnt, () => useUser().setPushNoticeConetnt({} as never)],
])('an equal new %s triggers watchers again', (_, read, happen) => {
  const onChange = vi.fn()
  // With the default flush, the two writes below would be batched into one call. Sync flush counts
  // each of them.
  watch(read, onChange, { flush: 'sync' })
  happen()
  happen()
  expect(onChange).toHaveBeenCalledTimes(2)
})

it('`underLock` skips a section while its lock is taken, and frees the lock after an error', () => {
  // The error thrown below is caught and logged, so this keeps the expected message out of the
  // test output.
  vi.spyOn(console, 'error').mockReturnValueOnce()
  const game = useGame()
  const section = vi.fn()
  game.underLock('msgLock', () => {
    expect(game.isFree('msgLock')).toBe(false)
    expect(game.underLock('msgLock', section)).toBe(false)
    throw new Error('a broken message')
  })
  expect(game.underLock('msgLock', section)).toBe(true)
  expect(section).toHaveBeenCalledTimes(1)
})

it('a restarted countdown keeps the rhythm of its ticks', () => {
  const game = useGame()
  game.setTimer(3)
  // The restart falls between two ticks. The old interval still fires at 2000 ms, which takes 5
  // down to 4 only 500 ms after the restart.
  vi.advanceTimersByTime(1500)
  game.setTimer(5)
  vi.advanceTimersByTime(500)
  expect(game.timerTime).toBe(4)
  vi.advanceTimersByTime(10_000)
  expect(game.timerTime).toBe(0)
  // The tick after the one that reaches 0 clears the interval, so no timer may remain.
  expect(vi.getTimerCount()).toBe(0)
})

it('a countdown includes the time in which the phone slept, but not the time before a restart', () => {
  const game = useGame()
  // Moves the clock without firing timers, as a sleeping phone does.
  const sleep = (ms: number) => vi.setSystemTime(Date.now() + ms)
  game.setTimer(60)
  sleep(20_000)
  vi.advanceTimersByTime(1000)
  // The first tick finds 21 seconds passed, 20 asleep and 1 awake: 60 - 21 = 39.
  expect(game.timerTime).toBe(39)
  sleep(30_000)
  // The restart must drop the 30 seconds slept before it. If they counted, the next tick would go
  // straight to 0.
  game.setTimer(15)
  vi.advanceTimersByTime(1000)
  expect(game.timerTime).toBe(14)
})

it('the store queues each medal only once, also after a restart', () => {
  const medal = (id: number) => ({ id }) as never
  const game = useGame()
  ;[1, 2, 2].forEach((id) => game.pushWaitMedalArr(medal(id)))
  // Passed as a number but kept as the string '1', as the last part of the test shows.
  game.pushOverMedalArr(1)
  game.shiftWaitMedalArr()
  game.setGameId(31)

  setActivePinia(createPinia())
  const restarted = useGame()
  restarted.pushWaitMedalArr(medal(1))
  expect(restarted.waitMedalArr).toEqual([{ id: 2 }])
  expect(restarted.overMedalArr).toEqual(['1'])
  expect(restarted.gameId).toBe(31)
})

it("a shown medal leaves the queue, and can't be queued again while it is visible", () => {
  const medal = (id: number) => ({ id }) as never
  const game = useGame()
  ;[1, 2].forEach((id) => game.pushWaitMedalArr(medal(id)))
  game.showNextMedal()
  // With its id dropped from the finished ones, only being visible can keep medal 1 out of the
  // queue.
  game.dropOverMedal('1')
  game.pushWaitMedalArr(medal(1))
  expect([game.shownMedal, game.waitMedalArr]).toEqual([{ id: 1 }, [{ id: 2 }]])

  setActivePinia(createPinia())
  expect(useGame().showNextMedal()).toBe(true)
  expect(useGame().shownMedal).toEqual({ id: 2 })
  useGame().putMedalAway()
  expect(useGame().showNextMedal()).toBe(false)
})

describe('seat notes', () => {
  it('lose a team-vote guess that the player makes again', () => {
    const game = useGame()
    game.setUserTagUserList('3-4')
    expect(game.userTagUserList[3]).toBe(4)
    // The same pair again acts as a switch: seat 3 goes from 4 back to 0, which means no guess.
    game.setUserTagUserList('3-4')
    expect(game.userTagUserList[3]).toBe(0)
  })

  it.each([
    [{ seqId: 2, index: 1, st: '1' }, '010000000'],
    [{ seqId: 2, index: 8 }, '000000001'],
    [{ seqId: 2, index: 9 }, '000000000'],
  ])('contain the mark that the player puts on a storyteller seat: %j', (mark, state) => {
    // The index is a position in the nine characters, counted from 0. Index 8 is the last one, and
    // 9 changes nothing.
    const game = useGame()
    game.setGameBPlayerStateTag(mark)
    // Seat 13 lies outside the twelve entries and must not lengthen the list. The role 23 on the
    // next line must leave `roleId` at 0.
    game.setGameBPlayerRoleTag({ seqId: 13, roleId: 1 })
    game.setGameBPlayerRoleTag({ seqId: 2, roleId: 23 })
    expect(game.gameBPlayerTag[2]).toEqual({ roleId: 0, state })
    expect(game.gameBPlayerTag).toHaveLength(12)
  })
})

it("a sign-out removes the player's notes and invitations", () => {
  const game = useGame()
  // The initial values, which `forget` must restore.
  const before = [game.userTagUserList, game.gameBPlayerTag, game.shareOverList]
  game.setUserTagUserList('3-4')
  game.setGameBPlayerRoleTag({ seqId: 2, roleId: 1 })
  game.pushShareOverList('31_7')
  game.forget()
  expect([game.userTagUserList, game.gameBPlayerTag, game.shareOverList]).toEqual(before)
})
