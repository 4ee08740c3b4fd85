/*
 * Serves two kinds of prize wheel with bags for sale: the fixed `newYear` one and those in
 * `activities`, chosen by id. Loading the module registers the bags through `addItemForSale`; when
 * an item's `give` is called, it passes the gifts and draws to `openBag`. A raffle request then
 * hands the prizes of its wheel to `raffle`. `drawsOf` takes only the player, so both pages show
 * the same number of remaining draws.
 */
import type { ActivityBagItem, ActivityConfig, LuckyBagItem } from '../../src/records'
import { drawsOf, openBag, type Prize, raffle, tasksFor } from '../events/festival'
import { thumbOf } from '../gifts'
import { addItemForSale, type Item } from '../money/items'
import { countAction } from '../progress'
import { Refusal, type Routes } from '../world'

/**
 * Keeps the contents beside the item for sale, because the replies must describe what the bag
 * holds while `give` is only a callback. Both use the same values, so the shown and the granted
 * draws agree.
 */
interface Bag {
  readonly item: Item
  /**
   * Maps a gift's name to a number. `openBag` receives this number, and `buySuccessShow` sends the
   * same one in its field `days`.
   */
  readonly gifts: Readonly<Record<string, number>>
  readonly draws: number
}

/**
 * Has a side effect: each call registers an item for sale, so it belongs in code that runs once,
 * at load. The product id follows from the item id: 931 gives `bag.931`.
 */
const bag = (
  itemId: number,
  name: string,
  price: number,
  draws: number,
  gifts: Bag['gifts'],
): Bag => ({
  item: addItemForSale({
    itemId,
    productId: `bag.${itemId}`,
    name,
    price,
    // Runs later than the rest of this function, with the gifts and draws captured when the bag
    // was defined.
    give: (player) => openBag(player, gifts, draws),
  }),
  gifts,
  draws,
})

/**
 * In both lists below the weights add up to 100, for example 30 + 40 + 10 + 3 + 12 + 5. Adding a
 * prize without lowering another weight would end that.
 */
const prize = (id: number, name: string, count: number, weight: number): Prize => ({
  id,
  name,
  count,
  weight,
})

const newYear = {
  bags: [
    bag(931, '9元奇迹福袋', 9, 1, { 烈焰跑车: 1 }),
    bag(932, '98元奇迹福袋', 98, 12, { 花海城堡: 1, 玫瑰: 30 }),
    bag(933, '198元奇迹福袋', 198, 26, { 花海城堡: 4, 玫瑰: 100 }),
  ],
  // The app contains the picture of this wheel, so these prizes must match the picture.
  prizes: [
    prize(1, '钻石', 20, 30),
    prize(2, '玫瑰', 5, 40),
    prize(3, '烟花', 1, 10),
    prize(4, '花海城堡', 1, 3),
    prize(5, '宝箱', 1, 12),
    prize(6, '烈焰跑车', 1, 5),
  ],
}

/**
 * The config goes to the app unchanged, whereas bags and prizes are first mapped to the rows of
 * the reply.
 */
interface Activity {
  readonly config: ActivityConfig
  readonly bags: readonly Bag[]
  readonly prizes: readonly Prize[]
}

const picture = (name: string) => `/static/festive/lanterns_${name}`

/**
 * The key is the id that the app sends; the lanterns banner in `lobby.ts` carries the 1. Prize ids
 * start at 11 here, so they don't overlap with those of `newYear`.
 */
const activities: Readonly<Record<string, Activity>> = {
  1: {
    config: {
      bgrond: picture('ground.webp'),
      turntable: picture('wheel.png'),
      fd_bg: picture('strip.png'),
      button_task: picture('task.png'),
      button_raffle: picture('draw.png'),
      activity_rules:
        '<h3>元宵灯会</h3><ol><li>每个灯笼礼包都送礼物和抽奖次数。</li>' +
        '<li>完成每日任务可获得抽奖次数，<b>当日未领取的次数不补发</b>。</li>' +
        '<li>转盘和礼包获得的礼物只增加魅力值，不增加财富值。</li></ol>' +
        '<p>请理性消费。虚拟物品仅限应用内使用，不可兑换现金；违规获取奖励的账号会被处罚。</p>',
    },
    bags: [
      bag(941, '小灯笼', 6, 1, { 玫瑰: 10, 提灯: 1 }),
      bag(942, '走马灯', 30, 4, { 提灯: 5, 烟花: 1, 鲜花: 3 }),
      bag(943, '满城花灯', 98, 14, { 花海城堡: 1, 烟花: 3, 提灯: 10, 心愿: 1 }),
    ],
    prizes: [
      prize(11, '提灯', 1, 25),
      prize(12, '玫瑰', 5, 25),
      prize(13, '钻石', 20, 20),
      prize(14, '鲜花', 2, 12),
      prize(15, '烟花', 1, 8),
      prize(16, '心愿', 1, 5),
      prize(17, '钻戒', 1, 3),
      prize(18, '花海城堡', 1, 2),
    ],
  },
}

function activityOf(id: string | undefined): Activity {
  // `Object.hasOwn` matters because the id comes from the request: a plain lookup of `toString`
  // would find the inherited function and take it for an activity.
  if (!id || !Object.hasOwn(activities, id)) throw new Refusal(500, '活动已结束')
  return activities[id]
}

export const festivals: Routes = {
  'g/newyearturntable': ({ player }) => ({
    itemList: {
      item: newYear.bags.map(({ item, draws }): LuckyBagItem => ({
        itemId: item.itemId,
        productId: item.productId,
        name: item.name,
        priceStr: `${item.price}元`,
        activityStr: `送${draws}次抽奖`,
      })),
    },
    surplusRaffleCount: drawsOf(player),
  }),
  'g/newyearraffle': ({ params, player }) => ({
    raffleList: raffle(player, newYear.prizes, Number(params.raffle_nums)),
  }),
  'task/newyeartasklist': ({ player }) => ({ taskList: tasksFor(player) }),
  'task/sharetaskreport': ({ player }) => countAction(player, 'festival'),

  'g/newyeartypeactivity'({ params, player }) {
    // An unknown id throws here, before any part of the reply is built. The picture of a bag is
    // numbered by its item id minus 940, so bag 943 shows `lantern3.png`, and a new bag needs an
    // id that leads to an existing picture.
    const { config, bags, prizes } = activityOf(params.id)
    return {
      activityConfig: config,
      turnTableList: prizes.map(({ id, name }) => ({ id, name, thumb: thumbOf(name) })),
      itemList: {
        item: bags.map(({ item, draws }): ActivityBagItem => ({
          itemId: item.itemId,
          productId: item.productId,
          name: item.name,
          image: `/static/festive/lantern${item.itemId - 940}.png`,
          topStr: `送${draws}次抽奖`,
          bottomStr: `${item.price}元购买`,
        })),
      },
      buySuccessShow: Object.fromEntries(
        bags.map(({ item, gifts }) => [
          item.itemId,
          Object.entries(gifts).map(([name, days]) => ({ thumb: thumbOf(name), days })),
        ]),
      ),
      surplusRaffleCount: drawsOf(player),
    }
  },
  'g/newyeartyperaffle': ({ params, player }) => ({
    raffleList: raffle(player, activityOf(params.id).prizes, Number(params.raffle_nums)),
  }),
}
