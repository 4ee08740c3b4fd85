import type { Player } from '../world'

/** Something sold for real money; all kinds share one row of numbers. */
export interface Item {
  readonly itemId: number
  readonly productId: string
  readonly name: string
  /** yuan */
  readonly price: number
  /** Gold diamonds that it brings, for the bills; packs bring none. */
  readonly gold?: number
  /** Refuses players who can't buy it, or not again. */
  readonly check?: (player: Player) => void
  /** The texts are the prizes that the buyer is shown. */
  readonly give: (player: Player) => readonly string[] | void
}

export const items = new Map<number, Item>()

export const offerItem = (item: Item): Item => {
  if (items.has(item.itemId)) throw new Error(`two items have the number ${item.itemId}`)
  items.set(item.itemId, item)
  return item
}

const addGold = (count: number) => (player: Player) => {
  player.record.userAsset.goldCoinNum += count
}

/** One yuan buys one gold diamond. */
export const recharges = [6, 30, 68, 128, 328, 648].map((price, index) =>
  offerItem({
    itemId: 101 + index,
    productId: `gold.${price}`,
    name: `${price}金钻`,
    price,
    gold: price,
    give: addGold(price),
  }),
)
