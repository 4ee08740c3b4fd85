/*
 * Runs a check-in pass with two rows of seven rewards, and sells the two packs that improve it.
 * Each new day of use opens one more column; the first pack opens the buyers' row, and the second
 * doubles it. Visits, claims and purchases meet in one state per player, which the lists for the
 * app read as well. `recordVisit` must have run at least once before a claim can succeed.
 */
import type { PassPack, SignBonusItem } from '../../src/records'
import { diamonds, giveGifts, thumbOf } from '../gifts'
import { weakMemoize } from '../weakMemoize'
import { addItemForSale, type Item } from '../money/items'
import { today } from '../progress'
import { type Player, Refusal } from '../world'

/** A player's check-in pass: seven free rewards, and seven that need the advanced pass. */
interface Pass {
  /** Days on which the player has used the app. */
  readonly days: Set<string>
  /**
   * IDs from 1 to 14, each one above the reward's index in `allRewards`.
   */
  readonly claimed: Set<number>
  isAdvanced: boolean
  isDoubled: boolean
}

const passOf = weakMemoize<Player, Pass>(() => ({
  days: new Set(),
  claimed: new Set(),
  isAdvanced: false,
  isDoubled: false,
}))

/**
 * The days form a set, so further visits on the same day open nothing more.
 */
export const recordVisit = (player: Player): void => void passOf(player).days.add(today())

type Reward = readonly [name: string, count: number]
const freeRewards: readonly Reward[] = [
  [diamonds, 10],
  ['玫瑰', 3],
  [diamonds, 20],
  ['麦酒', 2],
  [diamonds, 30],
  ['飞吻', 2],
  [diamonds, 60],
]
const buyersRewards: readonly Reward[] = [
  [diamonds, 60],
  ['花海城堡', 1],
  ['鲜花', 10],
  [diamonds, 80],
  ['心愿', 1],
  ['烟花', 1],
  [diamonds, 100],
]
/**
 * The order fixes the IDs: 1 to 7 are free, 8 to 14 are for buyers. Moving a reward changes what a
 * claimed ID stands for.
 */
const allRewards = [...freeRewards, ...buyersRewards]
const isForBuyers = (index: number) => index >= freeRewards.length

const give = (player: Player, [name, count]: Reward): void => giveGifts(player, { [name]: count })

export function claimBonus(player: Player, id: number): void {
  const pass = passOf(player)
  const index = id - 1
  const reward = allRewards[index]
  if (!reward) throw new Refusal(500, '奖励不存在')
  if (pass.claimed.has(id)) throw new Refusal(500, '奖励已经领取')
  if (isForBuyers(index) && !pass.isAdvanced) throw new Refusal(500, '开启进阶版后才能领取')
  // Both rows share the count of days: ID 10 has index 9, and 9 % 7 = 2, so it needs three days of
  // use. They needn't be consecutive.
  if (index % freeRewards.length >= pass.days.size) throw new Refusal(500, '还没到领取时间')
  pass.claimed.add(id)
  give(player, reward)
  // With the lucky bag, a claim pays twice; rewards claimed before the purchase got their second
  // share then.
  if (isForBuyers(index) && pass.isDoubled) give(player, reward)
}

function notBoughtCheck(isBought: (pass: Pass) => boolean) {
  return (player: Player) => {
    if (isBought(passOf(player))) throw new Refusal(500, '你已购买此礼包，请勿重复购买')
  }
}

const advancedPass = addItemForSale({
  itemId: 911,
  productId: 'pass.1',
  name: '荣耀签到进阶版',
  price: 1,
  check: notBoughtCheck((pass) => pass.isAdvanced),
  give: (player) => void (passOf(player).isAdvanced = true),
})

const luckyBag = addItemForSale({
  itemId: 912,
  productId: 'pass.6',
  name: '超级福袋',
  price: 6,
  check: notBoughtCheck((pass) => pass.isDoubled),
  give(player) {
    const pass = passOf(player)
    // Later claims pay double from here on, and the loop covers the earlier ones, so the order of
    // claim and purchase makes no difference. If only ID 8 was claimed, the loop gives 60
    // diamonds.
    pass.isDoubled = true
    // The lucky bag doubles the rewards of the advanced pass: give the claimed ones a second time.
    allRewards.forEach((reward, index) => {
      if (isForBuyers(index) && pass.claimed.has(index + 1)) give(player, reward)
    })
    const prizes = { [diamonds]: 100, 鲜花: 5 }
    giveGifts(player, prizes)
    return Object.entries(prizes).map(([name, count]) => `${name}*${count}`)
  },
})

export function packsFor(player: Player): PassPack[] {
  const { isAdvanced: hasPass, isDoubled } = passOf(player)
  const shown = (item: Item, isBought: boolean): PassPack => {
    const { itemId, productId, name, price } = item
    return { itemId, productId, name, price, payStatus: isBought ? 1 : 0 }
  }
  return [shown(advancedPass, hasPass), shown(luckyBag, isDoubled)]
}

export function bonusesFor(player: Player) {
  const pass = passOf(player)
  // `lock_status` shows only a missing purchase, so an unlocked cell can still be too early to
  // claim. `nums` stays the single amount even if the reward is doubled.
  const cells = allRewards.map(([name, nums], index): SignBonusItem => ({
    bonus_id: index + 1,
    type: name === diamonds ? 1 : 2,
    nums,
    relation_name: name,
    relation_source: thumbOf(name),
    receive_status: pass.claimed.has(index + 1) ? 1 : 0,
    lock_status: isForBuyers(index) && !pass.isAdvanced ? 1 : 0,
    double_status: isForBuyers(index) && pass.isDoubled ? 1 : 0,
  }))
  return {
    freeBonusList: cells.slice(0, freeRewards.length),
    payBonusList: cells.slice(freeRewards.length),
  }
}
