import {
  actionSheet,
  hasApp,
  markTopPage,
  navigateTo,
  onAppHide,
  onAppShow,
  pay,
  type PaymentOrder,
  type PaymentResult,
  showWaiting,
  toast,
} from '@/kit'
import { isAccepted, type PayOrderReply, type RechargeItem } from '@/records'
import { Channel, createOrder } from './order'

export type WalletChannel = typeof Channel.weixin | typeof Channel.alipay

const channels = {
  [Channel.weixin]: {
    name: '微信支付',
    icon: '/static/ze-checked Copy@1x.png',
    missing: '请安装微信',
    app: 'weixin',
    pay: (order: PaymentOrder) => pay('wxpay', order),
  },
  [Channel.alipay]: {
    name: '支付宝',
    icon: '/static/zfb.png',
    missing: '请安装支付宝',
    app: 'alipay',
    pay: (order: PaymentOrder) => pay('alipay', order),
  },
} as const
const offered = [Channel.weixin, Channel.alipay] as const

/** Returns the order in the format of the payment app. */
const orderInfo = ({ weixin, ali }: PayOrderReply): PaymentOrder =>
  ali ?? {
    appid: weixin?.appId,
    noncestr: weixin?.nonceStr,
    package: weixin?.packageName,
    partnerid: weixin?.partnerId,
    prepayid: weixin?.prepayId,
    timestamp: weixin?.timeStamp,
    sign: weixin?.sign,
  }

/** Time to wait for the result after the player has returned from the payment app, in ms. */
const resultTimeout = 10_000
/** Payments that wait for a result. Each has its own timeout, as two may overlap. */
const pendingPayments = new Set<{ readonly away: () => void; readonly back: () => void }>()
onAppHide(() => pendingPayments.forEach(({ away }) => away()))
onAppShow(() => pendingPayments.forEach(({ back }) => back()))

/**
 * Resolves when the payment ends. If there is no result, resolves `resultTimeout` after the player
 * has come back from the payment app.
 */
const paymentEnd = (payment: Promise<unknown>) =>
  new Promise<void>((resolve) => {
    let timeout: ReturnType<typeof setTimeout> | undefined
    const watch = {
      away: () => clearTimeout(timeout),
      back: () => (timeout = setTimeout(end, resultTimeout)),
    }
    const end = () => {
      clearTimeout(timeout)
      pendingPayments.delete(watch)
      resolve()
    }
    pendingPayments.add(watch)
    void payment.finally(end)
  })

/** Creates an order for a channel. If that fails, shows a message and resolves with undefined. */
const createWalletOrder = async (channel: WalletChannel, { itemId }: RechargeItem) => {
  const { app, missing } = channels[channel]
  if (!(await hasApp(app))) return void toast(missing)
  const endWaiting = showWaiting('创建订单中...')
  const reply = await createOrder(channel, itemId).catch(() => undefined)
  endWaiting()
  if (isAccepted(reply)) return reply
  toast(reply ? reply.error.usermsg : '当前无网络，请检查后重试')
}

/** Shows the result on its own page, or as a toast if the player has left the page of the sale. */
const showResult = async ({ serviceReady }: PaymentResult, isHere: boolean) => {
  const page = serviceReady ? 'rechargeSuccess' : 'rechargeFail'
  // Without a network, the result page may not load.
  if (isHere && (await navigateTo(`/pages/affair/${page}/${page}`))) return
  toast(serviceReady ? '支付成功' : '支付失败')
}

const choose = async (): Promise<WalletChannel | undefined> =>
  offered[await actionSheet(offered.map((channel) => channels[channel]))]

/**
 * Sells an item by WeChat or Alipay. `paid` is called with the order when it is paid, perhaps long
 * after the returned promise has settled.
 */
export const buyByWallet = async (
  item: RechargeItem,
  paid: (order: string) => unknown,
  given?: WalletChannel,
  ordered?: (order: string) => unknown,
): Promise<void> => {
  const isHere = markTopPage()
  const channel = given ?? (await choose())
  if (!channel) return
  const order = await createWalletOrder(channel, item)
  if (!order) return given || !isHere() ? undefined : buyByWallet(item, paid, given, ordered)
  const id = order.orderId ?? ''
  const pay = async () => {
    ordered?.(id)
    const result = await channels[channel].pay(orderInfo(order))
    void showResult(result, isHere())
    if (result.serviceReady) await paid(id)
  }
  // Ignore errors: `pay` also rejects if the player cancels the payment, which needs no message.
  await paymentEnd(pay().catch(() => {}))
}
