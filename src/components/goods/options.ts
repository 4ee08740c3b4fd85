import { type GoodsRecord, GoodsType, isSet } from '@/records'

export const isProp = ({ type }: Pick<GoodsRecord, 'type'>) => Number(type) === GoodsType.prop

/** One way to buy an item: for a period, or a number of cards. */
export interface BuyOption {
  readonly label: string
  readonly price: number
  readonly time_type: 1 | 2 | 3
  readonly goods_count: number
}

/**
 * Returns the ways to buy an item: cards in packs of 1, 5 or 10, other items for 7 days, 30 days or
 * forever. Leaves out ways without a price.
 */
export const optionsOf = (good: GoodsRecord | undefined): readonly BuyOption[] => {
  if (!good) return []
  const ways = [
    { period: '七天', price: Number(good.goods_price_7), count: 1 },
    { period: '30天', price: Number(good.goods_price_30), count: 5 },
    { period: '永久', price: Number(good.goods_price_forever), count: 10 },
  ]
  return ways
    .map(({ period, price, count }, index): BuyOption =>
      isProp(good)
        ? { label: `${count}张`, price: price * count, time_type: 3, goods_count: count }
        : { label: period, price, time_type: (index + 1) as 1 | 2 | 3, goods_count: 1 },
    )
    .filter(({ price }) => price > 0)
}

/**
 * Returns an item from the player's bag with the shop's current prices. They are 0 if the shop no
 * longer sells the item. Each card costs `goods_price_forever`, no matter how many the player buys.
 */
export const withShopPrices = (
  owned: GoodsRecord,
  inShop: GoodsRecord | undefined,
): GoodsRecord => {
  const forEver = inShop?.goods_price_forever ?? 0
  return {
    ...owned,
    goods_price_7: isProp(owned) ? forEver : (inShop?.goods_price_7 ?? 0),
    goods_price_30: isProp(owned) ? forEver : (inShop?.goods_price_30 ?? 0),
    goods_price_forever: forEver,
  }
}

export const isExpired = ({ time_show }: GoodsRecord) => time_show === '已过期'
/**
 * Whether the player is using an item. Expired items don't count, even if the server still says
 * that they are in use.
 */
export const isWorn = (good: GoodsRecord) => isSet(good.is_equip) && !isExpired(good)

const sameType = (a: GoodsRecord['type'], b: GoodsRecord['type']) => `${a}` === `${b}`

export interface GoodsGroup {
  readonly title: string
  readonly goods: readonly GoodsRecord[]
}

/**
 * Returns the items in groups by type, in the order of `types`, without items of other types. If
 * `types` is empty, returns all items in a single group, which is called `title`.
 */
export const groupGoods = (
  goods: readonly GoodsRecord[],
  types: readonly { readonly type: GoodsRecord['type']; readonly name: string }[],
  title: string,
): readonly GoodsGroup[] => {
  if (!types.length) return goods.length ? [{ title, goods }] : []
  return types
    .map(({ type, name }) => ({
      title: name,
      goods: goods.filter((one) => sameType(one.type, type)),
    }))
    .filter((group) => group.goods.length)
}

export const ofType = (goods: readonly GoodsRecord[], type: GoodsRecord['type']) =>
  goods.filter((one) => sameType(one.type, type))
