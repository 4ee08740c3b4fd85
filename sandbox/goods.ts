/*
 * Sells avatar frames, room backgrounds and cards for extra speaking time, and tracks what each
 * player holds. The catalogue is fixed, while holdings live in one map per player, which the shop
 * and bag lists merge into the catalogue entries. Buying has two steps: `prepareOrder` checks the
 * request and gives a price, and nothing changes until its `deliver` is called. Equipping needs an
 * unexpired item; for frames it also copies the picture into the player's record, which a timer
 * clears at expiry.
 */
import { type GoodsRecord, GoodsType as Type } from '../src/records'
import { after, now } from './clock'
import { weakMemoize } from './weakMemoize'
import { type Player, Refusal } from './world'

type Good = Omit<GoodsRecord, 'time_show' | 'is_equip' | 'nums' | 'goods_id'> & {
  readonly goods_id: number
}

/**
 * Derives the longer periods from the price for 7 days: 168 becomes 504 for 30 days and 1680
 * forever. A card costs the same in all three fields.
 */
const good = (
  goods_id: number,
  type: number,
  name: string,
  desc: string,
  price: number,
  look: Pick<Good, 'goods_thumb' | 'goods_resources' | 'goods_index'>,
  label = '',
): Good => ({
  goods_id,
  type,
  name,
  desc,
  ...look,
  goods_price_7: price,
  // Cards for extra speaking time are sold by number, not for a period.
  goods_price_30: type === Type.prop ? price : price * 3,
  goods_price_forever: type === Type.prop ? price : price * 10,
  is_activity: label ? 1 : 0,
  activity_string: label,
})

/**
 * The position in this list determines the goods numbers and prices, so add new frames at the end;
 * inserting one earlier would change what players own under an existing number.
 */
const frames: readonly (readonly [string, string, string, string?])[] = [
  ['moon', '月下密语', '月光落在你说谎的那一刻', '新品'],
  ['rose', '玫瑰之约', '带刺的人也值得相信', '8折'],
  ['flame', '余烬王冠', '烧到最后的人才算赢'],
  ['forest', '林间低语', '树叶知道谁在说谎'],
  ['frost', '霜夜誓言', '冷静是最好的伪装'],
  ['sqwz', '神权王座', '坐得越高，看得越远', '限时'],
]

const timeCard = 7001

/**
 * Each frame yields a still and an animated item. For example, `rose` has index 1, so it becomes
 * 1002 for 188 and 1102 for 308.
 */
const shop: readonly Good[] = [
  ...frames.flatMap(([stem, name, desc, label], index) => {
    const still = `/static/static1/frame/${stem}.png`
    const animation = `/svga/${stem}.svga`
    return [
      good(
        1001 + index,
        Type.frame,
        name,
        desc,
        168 + 20 * index,
        {
          goods_thumb: still,
          goods_resources: still,
          goods_index: '',
        },
        label,
      ),
      good(1101 + index, Type.frame, `${name}·动`, desc, 288 + 20 * index, {
        goods_thumb: still,
        goods_resources: `/static/static1${animation}`,
        goods_index: animation,
      }),
    ]
  }),
  ...['落日港湾', '雪山星夜', '王座大厅', '云上塔楼', '寒冰长屋'].map((name, index) => {
    // Goods number, picture and `goods_index` advance together: index 2 gives item 3006 with
    // `game_bg6.jpg` and `goods_index` 6.
    const picture = `/static/static1/game/game_bg${4 + index}.jpg`
    return good(
      3004 + index,
      Type.background,
      name,
      '让全场玩家看到你的房间',
      388,
      {
        goods_thumb: picture,
        goods_resources: picture,
        goods_index: `${4 + index}`,
      },
      index ? '' : '限时',
    )
  }),
  good(
    timeCard,
    Type.prop,
    '加时卡',
    '发言时多说三四十秒',
    20,
    {
      goods_thumb: '/static/static1/game/time_card.png',
      goods_resources: '/static/static1/game/time_card.png',
      goods_index: '',
    },
    '热卖',
  ),
]

export const goodsTypes = [
  { type: Type.frame, name: '头像框' },
  { type: Type.background, name: '房间背景' },
  { type: Type.prop, name: '道具卡' },
]

interface Owned {
  /** Expiry time in epoch ms; Infinity = never. */
  until: number
  /**
   * Cards left to use; 1 for frames and backgrounds.
   */
  nums: number
  isEquipped: boolean
}

/**
 * Entries are keyed by `goods_id` and stay after an item expires or its cards run out, so readers
 * must check `until` or `nums` too.
 */
const bagOf = weakMemoize<Player, Map<number, Owned>>(() => new Map())
const day = 24 * 3600_000
const periods: Readonly<Record<number, number>> = { 1: 7 * day, 2: 30 * day, 3: Infinity }

const timeLeft = ({ until }: Owned) => {
  if (until === Infinity) return '永久'
  // Rounds up, so 36 hours left shows as 2 days and the last hour still shows as 1.
  return until <= now() ? '已过期' : `剩余${Math.ceil((until - now()) / day)}天`
}

const recordFor = (player: Player, one: Good): GoodsRecord => {
  const owned = bagOf(player).get(one.goods_id)
  return {
    ...one,
    time_show: owned && one.type !== Type.prop ? timeLeft(owned) : '',
    is_equip: owned?.isEquipped ? 1 : 0,
    nums: owned?.nums ?? 0,
  }
}

export const shopFor = (player: Player) => shop.map((one) => recordFor(player, one))

/**
 * Expired frames and backgrounds stay listed, marked as expired, but cards disappear once none are
 * left.
 */
export const bagFor = (player: Player) =>
  shop
    .filter(({ goods_id }) => bagOf(player).has(goods_id))
    .filter(({ goods_id, type }) => type !== Type.prop || bagOf(player).get(goods_id)!.nums > 0)
    .map((one) => recordFor(player, one))

/**
 * An item that was never bought counts as expired at time 0. The moment of expiry itself no longer
 * counts as owned, which matches `timeLeft`.
 */
export const ownsGood = (player: Player, id: number): boolean =>
  (bagOf(player).get(id)?.until ?? 0) > now()

const goodById = (id: number): Good => {
  const one = shop.find(({ goods_id }) => goods_id === id)
  if (!one) throw new Refusal(500, '商品不存在')
  return one
}

/** Returns the price, and a function that delivers the goods or adds time to owned ones. */
export function prepareOrder(player: Player, id: number, period: number, count: number) {
  const one = goodById(id)
  const isProp = one.type === Type.prop
  // Unknown periods have no entry in `periods` and are refused. Up to 99 cards fit in one order,
  // but only one frame or background.
  if (!periods[period] || !Number.isInteger(count) || count < 1 || count > (isProp ? 99 : 1))
    throw new Refusal(500, '购买数量不正确')
  if (!isProp && bagOf(player).get(id)?.until === Infinity)
    throw new Refusal(500, '你已永久拥有该商品')
  // Periods start at 1 and the array at 0, hence the subtraction. Cards ignore the period: three
  // cost 60.
  const price = isProp
    ? one.goods_price_forever * count
    : [one.goods_price_7, one.goods_price_30, one.goods_price_forever][period - 1]
  return {
    price,
    deliver() {
      const bag = bagOf(player)
      const owned = bag.get(id) ?? { until: 0, nums: 0, isEquipped: false }
      // Extends from the later of expiry and now: 7 days bought with 5 left give 12, while an item
      // that expired yesterday gets a full 7. Changing the same object keeps `isEquipped`, and a
      // waiting expiry timer sees the new date.
      owned.until = isProp ? Infinity : Math.max(owned.until, now()) + periods[period]
      owned.nums = isProp ? owned.nums + count : 1
      bag.set(id, owned)
    },
  }
}

/**
 * The period 1 only has to pass the check in `prepareOrder`, since cards never expire. The same
 * check refuses a count outside 1 to 99.
 */
export const giveTimeCards = (player: Player, count: number): void =>
  prepareOrder(player, timeCard, 1, count).deliver()

/** Uses up one of the player's cards for extra speaking time; returns false if there is none. */
export function takeTimeCard(player: Player): boolean {
  const owned = bagOf(player).get(timeCard)
  if (!owned?.nums) return false
  owned.nums -= 1
  return true
}

/**
 * Without a frame, all three fields are reset. Only animated frames have a `goods_index`, so it
 * also decides the SVGA flag.
 */
function setAvatarFrame({ record }: Player, frame?: Good): void {
  Object.assign(record.userBase, {
    equipAvatarFrame: frame?.goods_thumb ?? '',
    equipAvatarFrameIndex: frame?.goods_index ?? '',
    equipAvatarFrameIsSvga: frame?.goods_index ? 1 : 0,
  })
}

/** Unequips an item once it has expired. */
function unequipWhenExpired(player: Player, one: Good): void {
  // Looked up again on each run, so a renewal postpones the expiry, and an item that was taken off
  // meanwhile ends the checks without clearing a newer frame.
  const owned = bagOf(player).get(one.goods_id)!
  if (owned.until === Infinity || !owned.isEquipped) return
  // Node's timers can't run longer than 24 days, so check again after a day.
  const wait = Math.min(owned.until - now(), day)
  if (wait > 0) return void after(wait, () => unequipWhenExpired(player, one))
  owned.isEquipped = false
  if (one.type === Type.frame) setAvatarFrame(player)
}

export function equip(player: Player, id: number, on: boolean): void {
  const one = goodById(id)
  if (one.type === Type.prop || !ownsGood(player, id)) throw new Refusal(500, '你还没有这件装扮')
  // At most one item of each type is equipped, so this also takes off the others of the same type.
  // Other types keep their state.
  for (const [other, owned] of bagOf(player))
    if (goodById(other).type === one.type) owned.isEquipped = on && other === id
  if (one.type === Type.frame) setAvatarFrame(player, on ? one : undefined)
  unequipWhenExpired(player, one)
}

/** Gives a demo player two avatar frames, one of them expired. */
export function seedGoods(player: Player): void {
  // These are the still `forest` and `frost` frames, so the numbers depend on the order of
  // `frames`.
  bagOf(player).set(1004, { until: now() + 5 * day, nums: 1, isEquipped: false })
  bagOf(player).set(1005, { until: now() - day, nums: 1, isEquipped: false })
}
