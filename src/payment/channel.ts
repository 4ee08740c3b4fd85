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

/** The order as the channel's own app takes it. */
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

/** A player who is back this long was not told by the other app how it ended. ms */
const resultTimeout = 10_000
/** The payments under way: one that nobody heard of may still end while the next one runs. */
const pendingPayments = new Set<{ readonly away: () => void; readonly back: () => void }>()
onAppHide(() => pendingPayments.forEach(({ away }) => away()))
onAppShow(() => pendingPayments.forEach(({ back }) => back()))

/** Settles with the payment, or when its app never says a word after the player came back. */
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

/** The order in a channel; undefined when the player can choose another one. */
const orderFrom = async (channel: WalletChannel, { itemId }: RechargeItem) => {
  const { app, missing } = channels[channel]
  if (!(await hasApp(app))) return void toast(missing)
  const endWaiting = showWaiting('创建订单中...')
  const reply = await createOrder(channel, itemId).catch(() => undefined)
  endWaiting()
  if (isAccepted(reply)) return reply
  toast(reply ? reply.error.usermsg : '当前无网络，请检查后重试')
}

/** However late it ends, the player hears how; who does something else by then is not torn away. */
const showResult = async ({ serviceReady }: PaymentResult, isHere: boolean) => {
  const page = serviceReady ? 'rechargeSuccess' : 'rechargeFail'
  // Without a line the page may be missing.
  if (isHere && (await navigateTo(`/pages/affair/${page}/${page}`))) return
  toast(serviceReady ? '支付成功' : '支付失败')
}

const choose = async (): Promise<WalletChannel | undefined> =>
  offered[await actionSheet(offered.map((channel) => channels[channel]))]

/**
 * Sells by WeChat or Alipay. `paid` gets the order as soon as it is paid, which may be long after the
 * player can go on.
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
  const order = await orderFrom(channel, item)
  if (!order) return given || !isHere() ? undefined : buyByWallet(item, paid, given, ordered)
  const id = order.orderId ?? ''
  const pay = async () => {
    ordered?.(id)
    const result = await channels[channel].pay(orderInfo(order))
    void showResult(result, isHere())
    if (result.serviceReady) await paid(id)
  }
  // Whoever cancels has nothing to be told.
  await paymentEnd(pay().catch(() => {}))
}
