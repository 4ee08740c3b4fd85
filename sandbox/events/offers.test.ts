/*
 * Walks through the first top-up pack and the check-in pass with a fresh player for each test.
 * Packs are bought by creating and delivering orders, and the sandbox clock is moved to reach the
 * next day.
 */
import { beforeEach, expect, it } from 'vitest'
import { createPlayer } from '../accounts'
import { skipTime } from '../clock'
import { claimDay, firstTopUpFor } from './firstTopUp'
import { createOrder, deliverOrder } from '../money/orders'
import { bonusesFor, claimBonus, recordVisit } from './pass'
import type { Player } from '../world'

const day = 24 * 3600_000
let player: Player
beforeEach(() => {
  player = createPlayer({ nickName: '小满' })
  // Counts as the first day of use: without it, the pass would refuse even bonus 1.
  recordVisit(player)
})

const buy = (itemId: number) => deliverOrder(createOrder(player, itemId))
const coinsFrom = (claim: () => void) => {
  const before = player.record.userAsset.coinNum
  claim()
  return player.record.userAsset.coinNum - before
}

it('gives the rewards of the first top-up on three different days', () => {
  expect(() => claimDay(player, 0)).toThrow('请先购买首充礼包')
  buy(921)
  expect(() => buy(921)).toThrow('首充礼包只能购买一次')
  // After a claim, the same reward is refused as claimed and the next one as too early, until the
  // clock moves on by a day. The third reward has no successor to try.
  for (const id of [0, 1, 2]) {
    claimDay(player, id)
    expect(() => claimDay(player, id)).toThrow('奖励已经领取')
    if (id < 2) expect(() => claimDay(player, id + 1)).toThrow('还没到领取时间')
    skipTime(day)
  }
  expect(firstTopUpFor(player)).toBeUndefined()
})

it("unlocks a pass's rewards by day and purchase, and gives claimed ones again after a second purchase", () => {
  // One day of use is enough for bonus 1 and, with the advanced pass, for bonus 8, the first of
  // the buyers' rewards. Bonus 2 needs a second day.
  claimBonus(player, 1)
  expect(() => claimBonus(player, 1)).toThrow('奖励已经领取')
  expect(() => claimBonus(player, 2)).toThrow('还没到领取时间')
  expect(() => claimBonus(player, 8)).toThrow('开启进阶版后才能领取')
  buy(911)
  expect(coinsFrom(() => claimBonus(player, 8))).toBe(60)
  // The lucky bag contains 100 diamonds, and doubles the claimed reward: the player gets 60 again.
  expect(coinsFrom(() => buy(912))).toBe(100 + 60)
  expect(bonusesFor(player).payBonusList[0]).toMatchObject({ receive_status: 1, double_status: 1 })
})
