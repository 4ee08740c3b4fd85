/*
 * Checks whom the gift panel offers as receivers, and how a banner then names the giver and the
 * receiver. Before each test, a fresh store seats player 1 and player 3 with a free seat between
 * them, and the stored profile is player 1. Tests override only what they need. The giver in a
 * banner comes from that stored profile, while the panel takes the giver from `gameSelf`, so the
 * setup must fill both.
 */
import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, expect, test } from 'vitest'
import { storage } from '@/kit'
import type { TakenSeat } from '@/records'
import { useGame } from '@/store'
import { giftReceivers, ownGiftParties } from './giftParties'

/**
 * `seqId` counts from 0 and labels from 1: `seat(3, 2)` is shown as 3. A `seqId` of -1 stands for
 * somebody without a seat.
 */
const seat = (tolvaneId: number, seqId: number) =>
  ({
    isEmpty: 0,
    userBase: { tolvaneId, nickName: `P${tolvaneId}`, portraitUrl: `${tolvaneId}.png` },
    userGame: { seqId },
  }) as TakenSeat
const free = { isSelf: 0, isEmpty: 1, isHost: 0, userBase: {} } as const

beforeEach(() => {
  setActivePinia(createPinia())
  storage.set('userInfo', { userBase: seat(1, 0).userBase } as never)
  const game = useGame()
  game.setGameSelf(seat(1, 0))
  game.setGameUserList({ userNum: 2, user: [seat(1, 0), free, seat(3, 2)] })
})

test.each([
  ['a seat', 'A', 3, '1号玩家 > 3号玩家'],
  ['the player', 'A', 1, '1号玩家 > 1号玩家'],
  ['a spectator', 'A', 9, '1号玩家 > [观众]P9'],
  ['a player who has left the seat since the panel opened', 'A', 4, '1号玩家 > [观众]P4'],
  ['the storyteller', 'B', 5, '1号玩家 > [说书人]P5'],
  ['the party host', 'E', 5, '1号玩家 > [房主]P5'],
])('names the receiver of a gift: %s', (_, room, receiver, expected) => {
  if (room !== 'A') useGame().setStoryPlayer(seat(5, 15))
  const game = useGame()
  game.setCurrentGiftsUser(seat(9, -1))
  game.setGameUserList({ userNum: 3, user: [seat(1, 0), seat(4, 1), seat(3, 2)] })
  const offered = giftReceivers(room).flat()
  // Player 4 leaves between opening the panel and naming the receiver. No seat matches then, so
  // the name must come from the `offered` entry collected before.
  game.setGameUserList({ userNum: 2, user: [seat(1, 0), free, seat(3, 2)] })
  const who = offered.find(({ tolvaneId }) => tolvaneId === receiver)
  const parties = ownGiftParties(receiver, room, who)
  expect(`${parties?.fromUser} > ${parties?.toUser}`).toBe(expected)
})

test('finds the player for a banner in the card room, whose list has only the opponents', () => {
  useGame().setGameUserList({ userNum: 1, user: [seat(3, 2)] })
  // Room A searches only the list, which lacks player 1, so the giver is unknown and there is no
  // banner. Room H also searches `gameSelf`.
  expect(ownGiftParties(3, 'A')).toBeUndefined()
  expect(ownGiftParties(3, 'H')).toMatchObject({ fromUser: '1号玩家', toUser: '3号玩家' })
})

test('the banner calls a spectator by name', () => {
  const game = useGame()
  game.setBolSpectator(true)
  game.setGameUserList({ userNum: 1, user: [seat(3, 2)] })
  expect(ownGiftParties(1)).toMatchObject({ fromUser: '[观众]P1', toUser: '[观众]P1' })
  // The id is a text here: ids are compared as strings, so '3' finds the seat of player 3.
  expect(ownGiftParties('3')).toMatchObject({ fromUser: '[观众]P1', toUser: '3号玩家' })
})

test('the panel offers the player whose card opened it, then the giver, then all seats', () => {
  const game = useGame()
  const offered = (room?: string) =>
    giftReceivers(room).map((group) =>
      group.map((user) => `${user.label}:${user.tolvaneId}`).join(),
    )
  game.setCurrentGiftsUser(seat(1, 0))
  // Player 1 opened the panel on their own card, so the first group lists them once, not twice.
  expect(offered()).toEqual(['自己:1', '1:1,3:3'])
  game.setCurrentGiftsUser(seat(9, -1))
  game.setStoryPlayer(seat(5, 15))
  expect(offered()).toEqual(['观众:9,自己:1', '1:1,3:3,说书:5'])
  expect(offered('E')[1]).toBe('1:1,3:3,房主:5')
})

test("a spectator of a card game can give to the host, who isn't among the opponents", () => {
  const game = useGame()
  game.setBolSpectator(true)
  // Without a seat of their own, the player is still named as giver, because spectators are named
  // from the stored profile.
  game.setGameSelf(null)
  game.setGameUserList({ userNum: 1, user: [seat(3, 2)] })
  game.setHostUserObjet(seat(4, 0))
  expect(giftReceivers()[1].map(({ tolvaneId }) => tolvaneId)).toEqual([3, 4])
  expect(ownGiftParties(4, 'H')).toMatchObject({ fromUser: '[观众]P1', toUser: '1号玩家' })
})
