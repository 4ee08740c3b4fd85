import type { IncomingMessage, ServerResponse } from 'node:http'
import { randomUUID } from 'node:crypto'
import { readBody, sendJson } from '../http'
import { switches } from '../switches'
import { Refusal } from '../world'
import { items } from './items'
import { deliverOrder, type Order, orderOf, sign } from './orders'

/** Purchases from Apple, by receipt. */
export const receipts = new Map<string, { readonly productId: string; readonly orderId: string }>()

interface WalletOrder {
  readonly prepayid?: string
  readonly order?: string
  readonly sign?: string
}
interface AppleOrder {
  readonly productId?: string
  readonly username?: string
}

/** Returns the WeChat or Alipay order. Refuses it if the game server's signature is wrong. */
function signedOrder(sent: WalletOrder): Order {
  const id = sent.prepayid ?? sent.order ?? ''
  if (sent.sign !== sign(id)) throw new Refusal(500, '签名错误')
  return orderOf(id)
}

/** Call before a payment: refuses a one-time item that the player has bought in another order. */
const checkNotBought = (order: Order): Order => {
  if (!order.paidAt) order.item.check?.(order.player)
  return order
}

const appleItem = ({ productId }: AppleOrder) => {
  const item = [...items.values()].find((one) => one.productId === productId)
  if (!item) throw new Refusal(500, '商品不存在')
  return item
}

function handle(step: string, sent: WalletOrder & AppleOrder): object {
  if (sent.productId) {
    const { name, price } = appleItem(sent)
    checkNotBought(orderOf(sent.username))
    if (step === 'quote') return { name, price }
    const receipt = `apple-${randomUUID()}`
    receipts.set(receipt, { productId: sent.productId, orderId: sent.username ?? '' })
    return { receipt }
  }
  const order = checkNotBought(signedOrder(sent))
  if (step === 'quote') return { name: order.item.name, price: order.item.price }
  if (switches.paymentReady) deliverOrder(order)
  return { serviceReady: switches.paymentReady }
}

/** Simulates the payment services of WeChat, Alipay and Apple for browsers. */
export async function serveProvider(
  request: IncomingMessage,
  response: ServerResponse,
): Promise<void> {
  const step = (request.url ?? '').split('/')[2]
  try {
    sendJson(response, handle(step, JSON.parse(String(await readBody(request, 10_000)))))
  } catch (error) {
    if (!(error instanceof Refusal)) throw error
    response.writeHead(400, { 'content-type': 'text/plain; charset=utf-8' }).end(error.text)
  }
}
