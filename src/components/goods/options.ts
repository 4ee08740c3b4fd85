import { type GoodsRecord, GoodsType, isSet } from '@/records'

export const isProp = ({ type }: Pick<GoodsRecord, 'type'>) => Number(type) === GoodsType.prop

/** One way to buy a good: for a time, or so many cards. */
export interface BuyOption {
  readonly label: string
  readonly price: number
  readonly time_type: 1 | 2 | 3
  readonly goods_count: number
}

/** Three ways, each with a price of its own; cards are sold by the piece. Nothing is sold without a price. */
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
 * A good of the bag with the prices at which the shop sells it again, if it still does: for a card
 * always the last one.
 */
export const resold = (owned: GoodsRecord, inShop: GoodsRecord | undefined): GoodsRecord => {
  const forEver = inShop?.goods_price_forever ?? 0
  return {
    ...owned,
    goods_price_7: isProp(owned) ? forEver : (inShop?.goods_price_7 ?? 0),
    goods_price_30: isProp(owned) ? forEver : (inShop?.goods_price_30 ?? 0),
    goods_price_forever: forEver,
  }
}

export const isExpired = ({ time_show }: GoodsRecord) => time_show === '已过期'
/** The server may still call a good worn whose time is over. */
export const isWorn = (good: GoodsRecord) => isSet(good.is_equip) && !isExpired(good)

const sameType = (a: GoodsRecord['type'], b: GoodsRecord['type']) => `${a}` === `${b}`

export interface GoodsGroup {
  readonly title: string
  readonly goods: readonly GoodsRecord[]
}

/** Goods under the name of their type, in the order of the types; without types all in one group. */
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
