/*
 * Holds orders for real money in memory, from creation through payment to the list of paid ones.
 * An order changes only in `deliverOrder`, which hands over the item and stores the prize texts.
 */
import { createHmac, randomBytes, randomUUID } from 'node:crypto'
import { accountOf } from '../accounts'
import { now } from '../clock'
import { countAction } from '../progress'
import { type Player, Refusal } from '../world'
import { type Item, items } from './items'

export interface Order {
  readonly id: string
  readonly player: Player
  readonly item: Item
  paidAt?: number
  /** Texts of the prizes, to show to the buyer. */
  prizes: readonly string[]
}

const orders = new Map<string, Order>()
/**
 * New at each start, so signatures from an earlier run no longer match, just as its orders are
 * gone.
 */
const secret = randomBytes(32)
export const sign = (id: string): string => createHmac('sha256', secret).update(id).digest('hex')

export function createOrder(player: Player, itemId: number): Order {
  const item = items.get(itemId)
  if (!item) throw new Refusal(500, '商品不存在')
  if (accountOf(player).youngPass) throw new Refusal(500, '青少年模式下无法使用充值送礼功能')
  // Runs before the order is stored, so a refused purchase leaves no order behind.
  item.check?.(player)
  const order: Order = { id: randomUUID(), player, item, prizes: [] }
  orders.set(order.id, order)
  return order
}

export function orderOf(id: string | undefined): Order {
  const order = orders.get(id ?? '')
  if (!order) throw new Refusal(500, '订单不存在')
  return order
}

/** Gives the player the bought item. Does so only once, even if the payment is reported again. */
export function deliverOrder(order: Order): void {
  if (order.paidAt) return
  // Set before giving the item, so a repeated call returns early.
  order.paidAt = now()
  order.prizes = order.item.give(order.player) ?? []
  accountOf(order.player).hasRecharged = true
  countAction(order.player, 'order')
}

export const paidOrders = (player: Player): Order[] =>
  [...orders.values()]
    .filter((order) => order.player === player && order.paidAt)
    .sort((a, b) => b.paidAt! - a.paidAt!)
