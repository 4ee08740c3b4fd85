import type { RoomBackground } from '../../src/records'
import { ownsGood } from '../goods'
import type { Player } from '../world'

/** Room backgrounds. Those with a `goods_id` above 0 are sold in the shop. */
const backgrounds = [
  { goods_index: 1, goods_id: 0, name: '古堡酒馆' },
  { goods_index: 2, goods_id: 0, name: '月夜古堡' },
  { goods_index: 3, goods_id: 0, name: '萤火森林' },
  { goods_index: 4, goods_id: 3004, name: '落日港湾' },
  { goods_index: 5, goods_id: 3005, name: '雪山星夜' },
  { goods_index: 6, goods_id: 3006, name: '王座大厅' },
  { goods_index: 7, goods_id: 3007, name: '云上塔楼' },
  { goods_index: 8, goods_id: 3008, name: '寒冰长屋' },
]

/** Whether the player may use a background; those with `goods_id` 0 are free for everybody. */
const mayUse = (player: Player | undefined, goods_id: number) =>
  !goods_id || (!!player && ownsGood(player, goods_id))

export const ownsBackground = (player: Player, index: number) =>
  backgrounds.some(({ goods_index, goods_id }) => goods_index === index && mayUse(player, goods_id))

export const backgroundList = (current: number, host?: Player): RoomBackground[] =>
  backgrounds.map((background) => ({
    ...background,
    can_use: mayUse(host, background.goods_id) ? 1 : 0,
    now_use: background.goods_index === current ? 1 : 0,
  }))
