import type { FirstTopUpNotice } from '../../src/records'
import { diamonds, giveGifts } from '../gifts'
import { addItemForSale } from '../money/items'
import { today } from '../progress'
import { type Player, Refusal } from '../world'

/** Number of claimed rewards of the first top-up pack, and day of the last claim. */
interface Offer {
  claimed: number
  claimedOn: string
}

const buyers = new WeakMap<Player, Offer>()

const days = [
  { id: 0, name: '第一天', coin_nums: 60, xh_nums: 5, fw_nums: 3 },
  { id: 1, name: '第二天', coin_nums: 80, xy_nums: 1, fw_nums: 5 },
  { id: 2, name: '第三天', coin_nums: 100, zj_nums: 1, xh_nums: 10 },
]
/** Names of the gifts that the fields of `days` stand for. */
const giftByField: Readonly<Record<string, string>> = {
  coin_nums: diamonds,
  xh_nums: '鲜花',
  fw_nums: '飞吻',
  zj_nums: '钻戒',
  xy_nums: '心愿',
}

const pack = addItemForSale({
  itemId: 921,
  productId: 'first.6',
  name: '首充三天礼',
  price: 6,
  check(player) {
    if (buyers.has(player)) throw new Refusal(500, '首充礼包只能购买一次')
  },
  give: (player) => void buyers.set(player, { claimed: 0, claimedOn: '' }),
})

/**
 * Returns the first top-up offer, or its daily rewards if the player has bought it; undefined if
 * all rewards are claimed.
 */
export function firstTopUpFor(player: Player): FirstTopUpNotice | undefined {
  const offer = buyers.get(player)
  if (offer?.claimed === days.length) return
  const { itemId, productId, price } = pack
  return {
    item: { itemId, productId, priceStr: `${price}元` },
    show_data_tag: offer?.claimed ?? 0,
    charge_bonus_list: days,
    buy_status: offer ? 1 : 0,
  }
}

export function claimDay(player: Player, id: number): void {
  const offer = buyers.get(player)
  if (!offer) throw new Refusal(500, '请先购买首充礼包')
  if (id < offer.claimed) throw new Refusal(500, '奖励已经领取')
  if (id !== offer.claimed || offer.claimedOn === today()) throw new Refusal(500, '还没到领取时间')
  Object.assign(offer, { claimed: id + 1, claimedOn: today() })
  for (const [key, count] of Object.entries(days[id]))
    if (giftByField[key]) giveGifts(player, { [giftByField[key]]: Number(count) })
}
