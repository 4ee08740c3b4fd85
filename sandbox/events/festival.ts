import type { FestivalTask, WheelPrize } from '../../src/records'
import { weightedRandom } from '../weightedRandom'
import { giveGifts, thumbOf } from '../gifts'
import { type Action, countAction, doneToday, hasTaken, markRewardTaken, today } from '../progress'
import { type Player, Refusal } from '../world'

const draws = new WeakMap<Player, number>()

/** Returns the number of draws that the player has left. All festivals share draws and tasks. */
export const drawsOf = (player: Player): number => draws.get(player) ?? 0
const addDraws = (player: Player, count: number) => draws.set(player, drawsOf(player) + count)

interface Task {
  readonly desc: string
  readonly action: Action
  readonly draws: number
}

export const festivalTasks = new Map<number, Task>([
  [57, { desc: '登录APP', action: 'login', draws: 1 }],
  [58, { desc: '完成一局游戏', action: 'game', draws: 1 }],
  [59, { desc: '邀请好友一起玩', action: 'share', draws: 2 }],
  [60, { desc: '分享活动给好友', action: 'festival', draws: 1 }],
  [61, { desc: '购买任意福袋', action: 'bag', draws: 1 }],
])

/** Returns the key that marks a reward as claimed today: players can claim it again tomorrow. */
const rewardOf = (id: number) => `${today()}festival${id}`

export const tasksFor = (player: Player): FestivalTask[] =>
  [...festivalTasks].map(([id, task]) => ({
    task_id: id,
    task_desc: task.desc,
    reward_raffle_count: task.draws,
    task_complete_status: doneToday(player, task.action) ? 1 : 0,
    task_receive_reward: hasTaken(player, rewardOf(id)) ? 1 : 0,
  }))

export function claimDraws(player: Player, id: number): void {
  const task = festivalTasks.get(id)
  if (!task || !doneToday(player, task.action)) throw new Refusal(500, '任务还没有完成')
  if (!markRewardTaken(player, rewardOf(id))) throw new Refusal(500, '奖励已领取')
  addDraws(player, task.draws)
}

export interface Prize {
  readonly id: number
  /** Name of a gift, or `diamonds`. */
  readonly name: string
  readonly count: number
  readonly weight: number
}

/** Gives the player `count` random prizes, and uses up as many draws. */
export function raffle(player: Player, prizes: readonly Prize[], count: number): WheelPrize[] {
  if (!Number.isInteger(count) || count < 1) throw new Refusal(500, '抽奖失败')
  if (count > drawsOf(player)) throw new Refusal(500, '抽奖次数不够')
  addDraws(player, -count)
  return Array.from({ length: count }, () => {
    const { id, name, count } = weightedRandom(prizes, ({ weight }) => weight)
    giveGifts(player, { [name]: count })
    return { id, thumb: thumbOf(name), count }
  })
}

/** Gives a buyer the gifts and draws of a lucky bag. Returns the gifts as texts. */
export function openBag(player: Player, given: Readonly<Record<string, number>>, count: number) {
  giveGifts(player, given)
  addDraws(player, count)
  countAction(player, 'bag')
  return Object.entries(given).map(([name, times]) => `${name} ×${times}`)
}
