import type { GiftCatalogItem } from '../src/records'
import { weakMemoize } from './weakMemoize'
import { site } from './site'
import type { Player } from './world'

interface GiftDesign {
  readonly name: string
  readonly icon: string
  readonly colour: string
  readonly price: number
  readonly isGold?: true
  readonly isAnimated?: true
  /** Whether the charm points go to the player who gives the gift, instead of the receiver. */
  readonly charmsGiver?: true
}

const designs: readonly GiftDesign[] = [
  { name: '玫瑰', icon: 'rose', colour: '#e4405f', price: 1 },
  { name: '麦酒', icon: 'beer-stein', colour: '#e8a33d', price: 2 },
  { name: '闭嘴', icon: 'silenced', colour: '#ff9d5c', price: 5 },
  { name: '提灯', icon: 'lantern-flame', colour: '#f5c04a', price: 10 },
  { name: '信鸦', icon: 'raven', colour: '#7d7aa8', price: 20 },
  { name: '爱心', icon: 'hearts', colour: '#ff5d73', price: 30 },
  { name: '魔药', icon: 'round-potion', colour: '#4fc3a1', price: 52 },
  { name: '盾牌', icon: 'dragon-shield', colour: '#5b8def', price: 66 },
  { name: '烟花', icon: 'firework-rocket', colour: '#ff8a3d', price: 99, isAnimated: true },
  { name: '月狼', icon: 'wolf-howl', colour: '#9db4ff', price: 188, isAnimated: true },
  { name: '宝箱', icon: 'open-treasure-chest', colour: '#d99a2b', price: 299, isAnimated: true },
  { name: '王冠', icon: 'queen-crown', colour: '#ffd75e', price: 520, isAnimated: true },
  { name: '城堡', icon: 'elven-castle', colour: '#b59cff', price: 1314, isAnimated: true },
  { name: '金羽', icon: 'feather', colour: '#ffcf5c', price: 2, isGold: true },
  {
    name: '巨龙',
    icon: 'sea-dragon',
    colour: '#3fd0c9',
    price: 88,
    isGold: true,
    isAnimated: true,
  },
  // Gifts for players of the card game: they change the player's chance of being shot.
  { name: '飞吻', icon: 'lips', colour: '#ff5d8f', price: 10 },
  { name: '迟早要完', icon: 'death-skull', colour: '#a9b0c4', price: 10, charmsGiver: true },
  { name: '干杯', icon: 'glass-celebration', colour: '#f5c04a', price: 35, isAnimated: true },
  // Gifts that packs and events contain.
  { name: '鲜花', icon: 'flowers', colour: '#ff8fb8', price: 10 },
  { name: '钻戒', icon: 'diamond-ring', colour: '#8fd0ff', price: 99 },
  { name: '心愿', icon: 'magic-lamp', colour: '#ffc95c', price: 66 },
  { name: '跑车', icon: 'race-car', colour: '#6aa8ff', price: 520, isAnimated: true },
  { name: '烈焰跑车', icon: 'f1-car', colour: '#ff7a2f', price: 888, isAnimated: true },
  { name: '花海城堡', icon: 'castle', colour: '#ff9fd0', price: 1314, isAnimated: true },
]

/** Designs by file name of the gift's picture. */
export const giftDesigns = new Map(designs.map((design) => [design.icon, design]))

export const gifts = (): GiftCatalogItem[] =>
  designs.map(({ name, icon, price, isGold, isAnimated }, index) => ({
    gift_id: index + 1,
    name,
    pic_thumb: `${site.origin}/content/gift/${icon}.png`,
    pic_url: isAnimated ? `${site.origin}/content/svga/${icon}.svga` : '',
    isSvga: isAnimated ? 1 : 0,
    picIndex: isAnimated ? `/svga/${icon}.svga` : '',
    coin_num: isGold ? 0 : price,
    gold_coin_num: isGold ? price : 0,
    is_gold_coin_gift: isGold ? 1 : 0,
    charm_num: isGold ? price * 10 : price,
  }))

export const charmsGiver = (gift: GiftCatalogItem): boolean =>
  designs.some((design) => design.name === gift.name && design.charmsGiver)

export const bagOf = weakMemoize<Player, Map<number, number>>(() => new Map())

/** Gifts sent outside of rooms, for which the app must still send a chat message. */
const expectedGiftMessages: {
  readonly from: Player
  readonly to: Player
  readonly text: string
}[] = []

export const expectGiftMessage = (from: Player, to: Player, giftId: number, count: number): void =>
  void expectedGiftMessages.push({ from, to, text: `${giftId} ${count}` })

/** Removes an expected chat message. Returns whether there was one. */
export function removeExpectedGiftMessage(
  from: Player,
  to: Player,
  giftId: number,
  count: number,
): boolean {
  const index = expectedGiftMessages.findIndex(
    (given) => given.from === from && given.to === to && given.text === `${giftId} ${count}`,
  )
  if (index >= 0) expectedGiftMessages.splice(index, 1)
  return index >= 0
}

/** Name for diamonds in a list of gifts. */
export const diamonds = '钻石'

const giftNamed = (name: string) => gifts().find((gift) => gift.name === name)

export const thumbOf = (name: string): string => giftNamed(name)?.pic_thumb ?? '/static/diamond.png'

/** Gives a player gifts and diamonds. `given` contains their numbers by name. */
export function giveGifts(player: Player, given: Readonly<Record<string, number>>): void {
  for (const [name, count] of Object.entries(given))
    if (name === diamonds) player.record.userAsset.coinNum += count
    else putInBag(player, giftNamed(name)!.gift_id, count)
}

export function putInBag(player: Player, giftId: number, count: number): void {
  const bag = bagOf(player)
  bag.set(giftId, (bag.get(giftId) ?? 0) + count)
}
