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
import {
  forgetOrder,
  noteOrder,
  noteOrderFromApple,
  noteReceipt,
  ownOrders,
  pendingReceipt,
} from './appleOrders'
import { Channel, createOrder, messageOf, verifyReceipt } from './order'
import { reportError } from './reportError'

const purchased = '1'
/** States of purchases that may still be paid: "0" = in progress, "4" = waits for approval. */
const pendingStates = ['0', '4']
const orderApi = `API|${addressOf('pay/new')}`
const receiptApi = `API|${addressOf('pay/apple/verify')}`

/**
 * Asks Apple to close a purchase: until then, the product can't be bought again. Resolves with
 * whether that worked.
 */
const finish = (transaction: AppleTransaction) =>
  appleStore.finish(transaction).then(
    () => true,
    (error) => {
      reportError('API|finishTransaction 队列关闭订单失败', error)
      return false
    },
  )

/**
 * Result of sending a receipt. "unclear" = refused, perhaps because the purchase was already
 * credited after an earlier request whose reply was lost.
 */
type Outcome = 'credited' | 'refused' | 'unclear'
/** Purchase whose receipt was sent. The buyer is the signed-in player or unknown. */
interface SubmittedPurchase {
  readonly id: string
  readonly productId: string
  readonly outcome: Outcome
}

/** Sends a receipt to the server, which may credit the purchase. Rejects if no reply arrives. */
const submitReceipt = async (order: string, receipt: string) => {
  const uId = storage.get('uid')
  const isOwn = ownOrders().some(({ id }) => id === order)
  const wasLost = !!pendingReceipt(order)
  noteReceipt(order, receipt)
  const reply = await verifyReceipt(receipt, order)
  let outcome: Outcome = wasLost && isOwn ? 'unclear' : 'refused'
  if (isAccepted(reply)) {
    outcome = 'credited'
    if (reply.userAsset && storage.get('uid') === uId) keepBalance(reply.userAsset)
  } else if (!wasLost) noteReceipt(order)
  return { outcome, reply, isOwn }
}

/**
 * Sends the receipt of a purchase that is still open at Apple. Closes the purchase if it was
 * credited or may have been: then the product can be bought again. An unclear receipt is sent again
 * later.
 */
const submitTransaction = async (transaction: AppleTransaction) => {
  const { transactionReceipt: receipt, payment } = transaction
  const order = payment.username
  noteOrderFromApple(order, payment.productId)
  const answer = await submitReceipt(order, receipt)
  const { outcome, reply } = answer
  if (outcome === 'unclear') reportError(`${receiptApi} 凭证未入账`, { order, receipt, reply })
  const isEnded = outcome !== 'refused' && (await finish(transaction))
  if (isEnded && outcome === 'credited') forgetOrder(order)
  return answer
}

const submitAll = async () => {
  const handedIn: SubmittedPurchase[] = []
  const open = await appleStore.openTransactions().catch(() => [])
  const isOpen = (order: string) => open.some(({ payment }) => payment.username === order)
  const look = async (transaction: AppleTransaction) => {
    const { transactionState: state, payment } = transaction
    const { username: id, productId } = payment
    if (state === purchased) {
      const { outcome, isOwn } = await submitTransaction(transaction)
      if (isOwn) handedIn.push({ id, productId, outcome })
    } else if (!pendingStates.includes(state) && (await finish(transaction))) forgetOrder(id)
  }
  const lookAgain = async (id: string, productId: string, receipt: string) => {
    const { outcome } = await submitReceipt(id, receipt)
    if (outcome !== 'credited') return
    handedIn.push({ id, productId, outcome })
    forgetOrder(id)
  }
  const logFailure = (error: unknown) => console.warn('a purchase could not be credited yet', error)
  for (const transaction of open) await look(transaction).catch(logFailure)
  for (const { id, productId, receipt } of ownOrders())
    if (receipt && !isOpen(id)) await lookAgain(id, productId, receipt).catch(logFailure)
  return handedIn
}

let pendingSubmission: ReturnType<typeof submitAll> | undefined
/**
 * Sends the receipts of purchases that were paid, but not credited yet. Resolves with the results.
 * Refusals show no message and don't stop the other receipts.
 */
export const submitOpenPurchases = async () => {
  if (!hasProvider('apple')) return []
  return (pendingSubmission ??= submitAll().finally(() => (pendingSubmission = undefined)))
}

/** Error that ends a purchase after a message has told the player the reason. */
class ReportedError extends Error {}
const failWithToast = (text: string, kind: string, error: unknown = ''): never => {
  toast(text)
  reportError(kind, error)
  throw new ReportedError(text)
}

const orderFor = async ({ itemId }: RechargeItem, productId: string): Promise<string> => {
  const reply = await createOrder(Channel.apple, itemId).catch((error) =>
    failWithToast(
      '下单接口异常',
      `${orderApi} 创建订单失败|支付参数如下：productid:${productId}|itemId:${itemId}`,
      error,
    ),
  )
  // Return the order's id as a text: Apple returns it as a text, and the two are compared.
  if (isAccepted(reply) && reply.orderId) return `${reply.orderId}`
  const kind = `${orderApi} 创建订单异常|状态码不为200|请求参数:itemId${itemId}`
  return failWithToast(messageOf(reply) || '接口状态异常', kind, reply)
}

const showUncredited = (content: string) => {
  toast('')
  return modal({ title: '提示', content, showCancel: false, until: 'never' })
}
const unclearText = '支付状态同步失败，请稍后检查账户余额'

/**
 * Sends the receipt of a paid purchase, and shows whether it was credited. Resolves with the order
 * if it was credited, otherwise with undefined. If an earlier purchase is still open, Apple returns
 * that one, so the order may be an earlier one.
 */
const verify = async (transaction: AppleTransaction) => {
  const orderId = transaction.payment.username
  toast('支付完成，正在验证...', { duration: 3000 })
  const about = `请求参数如下:orderId:${orderId}`
  const answer = await submitTransaction(transaction).catch((error) => {
    reportError(`${receiptApi} 接口异常|${about}`, error)
    return undefined
  })
  if (answer?.outcome === 'credited') {
    toast('支付成功', { icon: 'success' })
    return orderId
  }
  if (answer?.outcome !== 'refused') return void (await showUncredited(unclearText))
  reportError(`${receiptApi} 接口返回异常|状态码不为200|${about}`, answer.reply)
  await showUncredited(`支付验证失败：${messageOf(answer.reply) || '请联系客服'}`)
}

/** Buys an item from Apple. Resolves with the order if it was credited, otherwise undefined. */
export const buyFromApple = async (
  item: RechargeItem,
  ordered?: (order: string) => unknown,
): Promise<string | undefined> => {
  let endWaiting = showWaiting('获取支付渠道...')
  const wait = (text: string) => {
    endWaiting()
    endWaiting = showWaiting(text)
  }
  try {
    if (!hasProvider('apple')) return failWithToast('支付渠道异常', '无法获取支付渠道')
    const { productId } = item
    if (!productId) return failWithToast('商品信息异常', '无法从apple获取商品列表')
    const handedIn = await submitOpenPurchases()
    const earlier = (outcome: Outcome) =>
      handedIn.find((one) => one.productId === productId && one.outcome === outcome)
    const paid = earlier('credited')
    if (paid) {
      // The player had already paid, and the item was credited only now. Don't sell it again.
      toast('支付成功', { icon: 'success' })
      return paid.id
    }
    if (earlier('unclear')) {
      endWaiting()
      return void (await showUncredited(unclearText))
    }
    await appleStore
      .requestProducts([productId])
      .catch((error) => failWithToast('商品详情获取失败', 'API|requestProduct 请求失败回调', error))

    wait('创建订单中...')
    const username = await orderFor(item, productId)
    wait('支付中...')
    noteOrder(username, productId)
    ordered?.(username)
    const about = `productid:${productId}|username:${username}|quantity:1|manualFinishTransaction:true`
    const transaction = await pay('apple', { productId, username }).catch((error) => {
      forgetOrder(username)
      return failWithToast('支付失败', `API|requestPayment 支付失败|请求参数:${about}`, error)
    })
    if (transaction.payment.username !== username) forgetOrder(username)
    const state = transaction.transactionState
    if (state !== purchased) {
      const kind = `API|requestPayment 支付调用成功,状态码异常-transactionState:${state}`
      return failWithToast(`支付状态为:${state}`, `${kind}|请求参数:${about}`)
    }
    endWaiting()
    return await verify(transaction)
  } catch (error) {
    if (!(error instanceof ReportedError)) throw error
    return undefined
  } finally {
    endWaiting()
  }
}
