/*
 * Checks what seats show and what taps on them do, with and without a human storyteller. The rules
 * read the game store, so each test starts with a new one.
 */
import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, expect, test } from 'vitest'
import type { TakenSeat, UserGame } from '@/records'
import { useGame } from '@/store'
import { autoSeats } from '@/room/autoStoryteller/seatRules'
import { storytellerSeats } from './seatRules'

const seat = (userGame: Partial<UserGame>) =>
  ({ isEmpty: 0, userBase: {}, userGame: { seqId: 2, ...userGame } }) as TakenSeat

beforeEach(() => setActivePinia(createPinia()))

// A lost vote replaces the word for death, and a living player without a vote gets no word. Seat
// 15 is the storyteller's and stays without words even if its state says dead and offline.
test.each([
  [{ isDie: 1, canVote: 1 }, ['死亡']],
  [{ isDie: 1, canVote: 0, isOffline: 1 }, ['无票', '离线']],
  [{ isDie: 0, canVote: 0 }, []],
  [{ seqId: 15, isDie: 1, isOffline: 1 }, []],
] as const)('a seat with %o shows %j', (state, words) => {
  expect(storytellerSeats.absenceWords(seat(state))).toEqual(words)
})

// Here both words for a dead player without a vote appear, and death hides the offline mark.
test.each([
  [{ isDie: 1, canVote: 0, isOffline: 1 }, ['无票', '死亡']],
  [{ isDie: 1, canVote: 1 }, ['死亡']],
  [{ isDie: 0, canVote: 0, isOffline: 1 }, ['无票', '离线']],
  [{ isDie: 0, canVote: 0 }, []],
] as const)('without a human storyteller, a seat with %o shows %j', (state, words) => {
  expect(autoSeats.absenceWords(seat(state))).toEqual(words)
})

test('only the storyteller sees who is the drunkard, and a noted role is shown if no other is known', () => {
  const game = useGame()
  const drunk = seat({ showRole: 13, selfRole: 6 })
  // The note is on the same seat 2, but a known `showRole` takes precedence over it.
  game.setGameBPlayerRoleTag({ seqId: 2, roleId: 1 })
  expect(storytellerSeats.role(drunk)?.name).toBe('厨师')
  game.setIsStoryteller(true)
  expect(storytellerSeats.role(drunk)?.name).toBe('酒/厨师')
  expect(storytellerSeats.role(seat({ showRole: 0 }))).toMatchObject({
    name: '小恶魔',
    isNote: true,
  })
})

test("dead players, players without a vote and the storyteller can't be chosen as nominees", () => {
  const game = useGame()
  game.setShowVoteModal(true)
  for (const other of [{ isDie: 1 }, { canVote: 0 }, { seqId: 15 }] as const) {
    // Volume 9 would light the seat outside a vote; during nominations, loudness doesn't count.
    expect(storytellerSeats.glows(seat(other), 9)).toBe(false)
    storytellerSeats.tap(seat(other))
  }
  expect(game.selVotePlayer).toBeNull()
  // A seat without `isDie` and `canVote` counts as alive and able to vote.
  storytellerSeats.tap(seat({}))
  expect(game.selVotePlayer).toEqual(seat({}))
})
