/*
 * Checks which ways to buy an item are offered, at which prices, and how items are put into titled
 * groups. `good` builds an item with three prices, and the tests override the fields they need.
 */
import { expect, test } from 'vitest'
import type { GoodsRecord } from '@/records'
import { groupGoods, optionsOf, withCurrentPrices } from './options'

const good = (fields: object) =>
  ({
    goods_id: 1,
    type: 1,
    goods_price_7: 7,
    goods_price_30: 30,
    goods_price_forever: 100,
    ...fields,
  }) as GoodsRecord

test('frames are sold for a period, cards by number, and nothing is sold without a price', () => {
  const sent = (one: GoodsRecord) =>
    optionsOf(one).map(({ price, time_type, goods_count }) => [price, time_type, goods_count])
  expect(sent(good({}))).toEqual([
    [7, 1, 1],
    [30, 2, 1],
    [100, 3, 1],
  ])
  // The price is multiplied by the number of cards: 7 × 1, 30 × 5 and 100 × 10. `time_type` stays
  // 3.
  expect(sent(good({ type: '7' }))).toEqual([
    [7, 3, 1],
    [150, 3, 5],
    [1000, 3, 10],
  ])
  const card = good({ type: '7', goods_price_7: 1 })
  expect(sent(withCurrentPrices(card, good({})))).toEqual([
    [100, 3, 1],
    [500, 3, 5],
    [1000, 3, 10],
  ])
  expect(sent(withCurrentPrices(card, undefined))).toEqual([])
  // `Number(undefined)` is NaN, and neither 0 nor NaN is above 0, so both ways are left out.
  expect(sent(good({ goods_price_7: 0, goods_price_30: undefined }))).toEqual([[100, 3, 1]])
  expect(optionsOf(undefined)).toEqual([])
})

test('items are grouped by type, whether the server sends types as numbers or as text', () => {
  const goods = [good({ goods_id: 1, type: '4' }), good({ goods_id: 2 }), good({ type: 9 })]
  const types = [
    { type: 1, name: '头像框' },
    { type: 4, name: '房间背景' },
    { type: 7, name: '道具卡' },
  ]
  const shown = groupGoods(goods, types, '活动商品').map(({ title, goods }) => [
    title,
    goods.map(({ goods_id }) => goods_id),
  ])
  // Groups follow the order of `types`, not of the goods. Type 7 has no items and type 9 isn't in
  // `types`, so neither appears.
  expect(shown).toEqual([
    ['头像框', [2]],
    ['房间背景', [1]],
  ])
  expect(groupGoods(goods, [], '活动商品')).toEqual([{ title: '活动商品', goods }])
})
