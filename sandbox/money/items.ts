import type { Player } from '../world'

/** Something that is sold for real money. Each item needs a different `itemId`. */
export interface Item {
  readonly itemId: number
  readonly productId: string
  readonly name: string
  /** Price in yuan. */
  readonly price: number
  /** Number of gold diamonds, which the bills show; undefined for packs. */
  readonly gold?: number
  /** Throws a refusal if the player can't buy the item, or can't buy it again. */
  readonly check?: (player: Player) => void
  /** Gives the player the item. May return texts of the prizes, to show to the buyer. */
  readonly give: (player: Player) => readonly string[] | void
}

export const items = new Map<number, Item>()

export const addItemForSale = (item: Item): Item => {
  if (items.has(item.itemId)) throw new Error(`two items have the number ${item.itemId}`)
  items.set(item.itemId, item)
  return item
}

const addGold = (count: number) => (player: Player) => {
  player.record.userAsset.goldCoinNum += count
}

/** Gold diamonds for sale, at one yuan each. */
export const recharges = [6, 30, 68, 128, 328, 648].map((price, index) =>
  addItemForSale({
    itemId: 101 + index,
    productId: `gold.${price}`,
    name: `${price}金钻`,
    price,
    gold: price,
    give: addGold(price),
  }),
)
