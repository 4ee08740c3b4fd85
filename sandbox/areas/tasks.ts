/*
 * Derives the state of tasks and activity boxes from the action counts in '../progress' and pays
 * their rewards. Completion isn't stored here: each list and each claim works it out again from
 * the counts. A claim checks completion, then marks a reward key as taken, then pays; the lists
 * ask for the same key to show what was claimed. Keys of daily tasks and boxes contain the day, so
 * these can be claimed again on another day.
 */
import type { ActivityBox, FamilyTask, TaskItem } from '../../src/records'
import { addCharm } from '../accounts'
import { type Action, doneEver, doneToday, hasTaken, markRewardTaken, today } from '../progress'
import { claimDraws, festivalTasks } from '../events/festival'
import { type Player, Refusal, type Routes } from '../world'

/**
 * A task is done when `action` has been counted `times` times: today for a daily task, ever for
 * the others.
 */
interface Task {
  readonly id: number
  readonly name: string
  readonly desc: string
  readonly action: Action
  readonly times: number
  readonly diamonds: number
  readonly charm: number
  /** Page or action that the app opens, so that the player can do the task. */
  readonly router: string
  readonly isDaily: boolean
}

/**
 * Takes `isDaily` first, so that the table below can be written with `daily` and `growing`. The
 * tuples keep texts, goal and reward apart.
 */
const task =
  (isDaily: boolean) =>
  (
    id: number,
    [name, desc, router]: readonly [string, string, string],
    [action, times]: readonly [Action, number],
    [diamonds, charm]: readonly [number, number],
  ): Task => ({ id, name, desc, router, action, times, diamonds, charm, isDaily })
const daily = task(true)
const growing = task(false)

/**
 * Ids must be unique, because claims find a task by id and the reward key contains it. They must
 * also stay out of `festivalTasks`, which a claim looks at first. Changing an id makes a claimed
 * growing task claimable again.
 */
const tasks: readonly Task[] = [
  daily(1, ['登录游戏', '每天来酒馆坐一坐', '/'], ['login', 1], [5, 1]),
  daily(2, ['完成1局游戏', '在任意房间玩满1局', 'joinRoom'], ['game', 1], [20, 5]),
  daily(3, ['给好友发一条消息', '打个招呼，约一局', 'IM'], ['chat', 1], [5, 2]),
  daily(4, ['邀请好友一起玩', '把游戏分享给好友', 'Share'], ['share', 1], [50, 10]),
  daily(5, ['关注一位新朋友', '在粉丝列表里回关也算', 'fansList'], ['follow', 1], [5, 2]),
  daily(6, ['充值任意金额', '当日首次充值后可领取', 'Recharge'], ['order', 1], [30, 10]),
  daily(7, ['送出一份礼物', '在房间或私聊里送礼', 'index'], ['gift', 1], [10, 3]),
  growing(21, ['初入酒馆', '累计完成10局游戏', 'joinRoom'], ['game', 10], [100, 20]),
  growing(22, ['酒馆常客', '累计完成50局游戏', 'joinRoom'], ['game', 50], [500, 60]),
  growing(23, ['广交好友', '累计关注10位玩家', 'fansList'], ['follow', 10], [60, 20]),
  growing(24, ['慷慨之人', '累计送出20份礼物', 'index'], ['gift', 20], [80, 30]),
]

/**
 * Task 21 gets the key "task21" and can be claimed once ever. A daily task has the day in front,
 * so yesterday's claim doesn't block today's.
 */
const rewardOf = ({ id, isDaily }: Task) => `${isDaily ? today() : ''}task${id}`
const progressIn = (player: Player, { action, isDaily }: Task) =>
  isDaily ? doneToday(player, action) : doneEver(player, action)
const isDone = (player: Player, one: Task) => progressIn(player, one) >= one.times

const itemFor =
  (player: Player) =>
  (one: Task): TaskItem => ({
    task_id: one.id,
    task_name: one.name,
    task_desc: one.desc,
    reward_diamonds: one.diamonds,
    reward_charm: one.charm,
    task_complete_status: isDone(player, one) ? 1 : 0,
    task_receive_reward: hasTaken(player, rewardOf(one)) ? 1 : 0,
    task_router: one.router,
  })

/** Returns the player's activity points of today: 20 for each finished daily task, 100 at most. */
const activityOf = (player: Player) =>
  Math.min(100, 20 * tasks.filter((one) => one.isDaily && isDone(player, one)).length)

/**
 * A box gives half its points in diamonds and, when claimed, all its points in charm. Three
 * finished daily tasks make 60 points, which opens the boxes for 20 and 50; the second gives 25
 * diamonds and 50 charm.
 */
const boxes = [20, 50, 80, 100].map((points, index) => ({
  id: index + 1,
  points,
  diamonds: points / 2,
}))
/**
 * The word "box" keeps these keys apart from those of tasks with the same number, as both kinds
 * are marked in the same place.
 */
const boxReward = (id: number) => `${today()}box${id}`

function give(player: Player, diamonds: number, charm: number): void {
  player.record.userAsset.coinNum += diamonds
  addCharm(player, charm)
}

/**
 * Keyed by the `router` of the daily tasks. A daily task with a new router needs an entry here
 * too, or its `task_router` in the family list is undefined.
 */
const familyRouters: Readonly<Record<string, number>> = {
  '/': 1,
  joinRoom: 7,
  IM: 3,
  Share: 4,
  fansList: 5,
  Recharge: 6,
  index: 7,
}

export const taskCalls: Routes = {
  'task/taskdailylist': ({ player }) => ({
    taskList: tasks.filter(({ isDaily }) => isDaily).map(itemFor(player)),
  }),
  'task/taskgrowuplist': ({ player }) => ({
    taskList: tasks.filter(({ isDaily }) => !isDaily).map(itemFor(player)),
  }),
  'task/taskfamilydailylist': ({ player }) => ({
    taskList: tasks
      .filter(({ isDaily }) => isDaily)
      .map((one): FamilyTask => ({
        task_name: one.name,
        task_complete_status: Math.min(one.times, progressIn(player, one)),
        task_need_degree: one.times,
        reward_diamonds: one.diamonds,
        reward_charm: one.charm,
        task_receive_reward: hasTaken(player, rewardOf(one)) ? 1 : 0,
        task_router: familyRouters[one.router],
      })),
  }),
  'task/taskreceivereward': ({ params, player }) => {
    const id = Number(params.taskId)
    // Festival tasks are not in `tasks`, so they have to be handled before the search, which would
    // refuse them as unfinished.
    if (festivalTasks.has(id)) return claimDraws(player, id)
    const one = tasks.find((task) => task.id === id)
    // An unknown id, or one that isn't a number, finds no task and gets the same refusal as an
    // unfinished one.
    if (!one || !isDone(player, one)) throw new Refusal(500, '任务还没有完成')
    // This both tests and marks, so it must stay before `give`: a repeated claim is refused here
    // and pays nothing.
    if (!markRewardTaken(player, rewardOf(one))) throw new Refusal(500, '奖励已领取')
    give(player, one.diamonds, one.charm)
  },
  'task/taskactivityboxlist': ({ player }) => ({
    userActivity: activityOf(player),
    boxList: boxes.map(({ id, points, diamonds }): ActivityBox => ({
      boxId: id,
      activityNums: points,
      rewardDiamonds: diamonds,
      rewardStatus: hasTaken(player, boxReward(id)) ? 1 : 0,
    })),
  }),
  'task/taskreceiveactivitybox': ({ params, player }) => {
    const box = boxes.find(({ id }) => id === Number(params.boxId))
    // Points are worked out for today at the moment of the claim, so a box left unopened yesterday
    // needs today's tasks.
    if (!box || activityOf(player) < box.points) throw new Refusal(500, '活跃度不足')
    if (!markRewardTaken(player, boxReward(box.id))) throw new Refusal(500, '奖励已领取')
    give(player, box.diamonds, box.points)
  },
}
