import { keepBalance } from '@/account/profile'
import { addressOf } from '@/config'
import {
  type AppleTransaction,
  appleStore,
  hasProvider,
  modal,
  pay,
  showWaiting,
  storage,
  toast,
} from '@/kit'
import { isAccepted, type RechargeItem } from '@/records'
import { Channel, createOrder, textOf, verifyReceipt } from './order'
import { reportError } from './reportError'

const purchased = '1'
/** They may yet be paid: "0" is under way, "4" waits for somebody's consent. */
const waiting = ['0', '4']
const orderApi = `API|${addressOf('pay/new')}`
const receiptApi = `API|${addressOf('pay/apple/verify')}`

/** Orders whose buyer was told that they weren't credited, each with him and what he bought. */
const owed = new Map<string, string>()
const purchaseOf = (productId: string) => `${storage.get('uid')} ${productId}`

/** A purchase ends only once the server has credited it: until then the phone keeps it. */
const finish = (transaction: AppleTransaction) =>
  appleStore
    .finish(transaction)
    .catch((error) => reportError('API|finishTransaction 队列关闭订单失败', error))

/** Has a receipt credited; the answer names the new balance. */
const credit = async ({ transactionReceipt, payment }: AppleTransaction) => {
  const uId = storage.get('uid')
  const reply = await verifyReceipt(transactionReceipt, payment.username)
  if (!isAccepted(reply)) return reply
  owed.delete(payment.username)
  if (reply.userAsset && storage.get('uid') === uId) keepBalance(reply.userAsset)
  return reply
}

const handInOne = async (transaction: AppleTransaction) => {
  const { transactionState: state } = transaction
  if (state === purchased) {
    if (!isAccepted(await credit(transaction))) return
  } else if (waiting.includes(state)) return
  await finish(transaction)
}

/** Hands in what was paid and not credited yet. Refusals are silent and hold up nothing. */
export const handInOpenPurchases = async () => {
  if (!hasProvider('apple')) return
  const open = await appleStore.openTransactions().catch(() => [])
  for (const transaction of open)
    await handInOne(transaction).catch((error) => console.warn('a purchase stays open', error))
}

/** Stops the purchase after the player was told why. */
class Told extends Error {}
const tell = (text: string, kind: string, error: unknown = ''): never => {
  toast(text)
  reportError(kind, error)
  throw new Told(text)
}

const orderFor = async ({ itemId }: RechargeItem, productId: string): Promise<string> => {
  const reply = await createOrder(Channel.apple, itemId).catch((error) =>
    tell(
      '下单接口异常',
      `${orderApi} 创建订单失败|支付参数如下：productid:${productId}|itemId:${itemId}`,
      error,
    ),
  )
  if (isAccepted(reply) && reply.orderId) return reply.orderId
  const kind = `${orderApi} 创建订单异常|状态码不为200|请求参数:itemId${itemId}`
  return tell(textOf(reply) || '接口状态异常', kind, reply)
}

/**
 * The order that was credited. It may be an earlier one: Apple answers a new purchase with one that is
 * still open.
 */
const verify = async (transaction: AppleTransaction, purchase: string) => {
  const orderId = transaction.payment.username
  toast('支付完成，正在验证...', { duration: 3000 })
  const about = `请求参数如下:orderId:${orderId}`
  const reply = await credit(transaction).catch((error) => {
    reportError(`${receiptApi} 接口异常|${about}`, error)
    return undefined
  })
  if (isAccepted(reply)) {
    await finish(transaction)
    toast('支付成功', { icon: 'success' })
    return orderId
  }
  owed.set(orderId, purchase)
  if (reply) reportError(`${receiptApi} 接口返回异常|状态码不为200|${about}`, reply)
  const content = reply
    ? `支付验证失败：${textOf(reply) || '请联系客服'}`
    : '支付状态同步失败，请稍后检查账户余额'
  toast('')
  await modal({ title: '提示', content, showCancel: false, until: 'never' })
}

/** The order of a purchase from Apple that was paid and credited. */
export const buyFromApple = async (item: RechargeItem): Promise<string | undefined> => {
  let endWaiting = showWaiting('获取支付渠道...')
  const wait = (text: string) => {
    endWaiting()
    endWaiting = showWaiting(text)
  }
  try {
    if (!hasProvider('apple')) return tell('支付渠道异常', '无法获取支付渠道')
    const { productId } = item
    if (!productId) return tell('商品信息异常', '无法从apple获取商品列表')
    const purchase = purchaseOf(productId)
    const orders = [...owed.keys()].filter((order) => owed.get(order) === purchase)
    await handInOpenPurchases()
    const paid = orders.find((order) => !owed.has(order))
    if (paid) {
      // He tries again what he has paid for: it has just come, and costs nothing more.
      toast('支付成功', { icon: 'success' })
      return paid
    }
    await appleStore
      .requestProducts([productId])
      .catch((error) => tell('商品详情获取失败', 'API|requestProduct 请求失败回调', error))

    wait('创建订单中...')
    const username = await orderFor(item, productId)
    wait('支付中...')
    const about = `productid:${productId}|username:${username}|quantity:1|manualFinishTransaction:true`
    const transaction = await pay('apple', { productId, username }).catch((error) =>
      tell('支付失败', `API|requestPayment 支付失败|请求参数:${about}`, error),
    )
    const state = transaction.transactionState
    if (state !== purchased) {
      const kind = `API|requestPayment 支付调用成功,状态码异常-transactionState:${state}`
      return tell(`支付状态为:${state}`, `${kind}|请求参数:${about}`)
    }
    endWaiting()
    return await verify(transaction, purchase)
  } catch (error) {
    if (!(error instanceof Told)) throw error
    return undefined
  } finally {
    endWaiting()
  }
}
