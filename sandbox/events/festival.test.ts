/*
 * Checks that a finished task gives its draws only once, and that the raffle turns draws into
 * gifts in the player's bag.
 */
import { expect, it } from 'vitest'
import { createPlayer } from '../accounts'
import { claimDraws, drawsOf, raffle, tasksFor } from './festival'
import { bagOf } from '../gifts'
import { countAction } from '../progress'

/**
 * A single prize makes the random choice certain.
 */
const prizes = [{ id: 1, name: '玫瑰', count: 5, weight: 1 }]

it('a finished task gives draws once, and each draw gives one prize', () => {
  const player = createPlayer()
  expect(() => claimDraws(player, 58)).toThrow('任务还没有完成')
  countAction(player, 'game')
  expect(tasksFor(player)[1]).toMatchObject({ task_complete_status: 1, task_receive_reward: 0 })
  claimDraws(player, 58)
  expect(() => claimDraws(player, 58)).toThrow('奖励已领取')

  // The player has one draw, so 2 is too many. The next line shows that refused counts use up no
  // draws.
  for (const count of [0, -1, 0.5, NaN, 2]) expect(() => raffle(player, prizes, count)).toThrow()
  expect(drawsOf(player)).toBe(1)
  expect(raffle(player, prizes, 1)).toMatchObject([{ id: 1, count: 5 }])
  expect([drawsOf(player), [...bagOf(player).values()]]).toEqual([0, [5]])
})
