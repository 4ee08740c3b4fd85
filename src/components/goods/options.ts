import { type GoodsRecord, GoodsType } from '@/records'

export const isProp = ({ type }: Pick<GoodsRecord, 'type'>) => Number(type) === GoodsType.prop

/** One way to buy a good: for a time, or so many cards. */
export interface BuyOption {
  readonly label: string
  readonly price: number
  readonly time_type: 1 | 2 | 3
  readonly goods_count: number
}

const counts = [1, 5, 10]

/** Nothing is sold without a price. */
export const optionsOf = (good: GoodsRecord | undefined): readonly BuyOption[] => {
  if (!good) return []
  const forEver = Number(good.goods_price_forever)
  const options: readonly BuyOption[] = isProp(good)
    ? counts.map((goods_count) => ({
        label: `${goods_count}张`,
        price: forEver * goods_count,
        time_type: 3,
        goods_count,
      }))
    : [
        { label: '七天', price: Number(good.goods_price_7), time_type: 1, goods_count: 1 },
        { label: '30天', price: Number(good.goods_price_30), time_type: 2, goods_count: 1 },
        { label: '永久', price: forEver, time_type: 3, goods_count: 1 },
      ]
  return options.filter(({ price }) => price > 0)
}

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
