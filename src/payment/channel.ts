import {
  actionSheet,
  isInstalled,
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
    app: ['com.tencent.mm', 'weixin://'],
    pay: (order: PaymentOrder) => pay('wxpay', order),
  },
  [Channel.alipay]: {
    name: '支付宝',
    icon: '/static/zfb.png',
    missing: '请安装支付宝',
    app: ['com.eg.android.AlipayGphone', 'alipay://'],
    pay: (order: PaymentOrder) => pay('alipay', order),
  },
} as const
const offered = [Channel.weixin, Channel.alipay] as const

/** The order as the channel's own app takes it. */
const orderInfo = ({ weixin = {}, ali }: PayOrderReply): PaymentOrder =>
  ali ?? {
    appid: weixin.appId,
    noncestr: weixin.nonceStr,
    package: weixin.packageName,
    partnerid: weixin.partnerId,
    prepayid: weixin.prepayId,
    timestamp: weixin.timeStamp,
    sign: weixin.sign,
  }

/** A player who is back this long was not told by the other app how it ended. ms */
const patience = 10_000
let away = () => {}
let back = () => {}
onAppHide(() => away())
onAppShow(() => back())

/** Ends with the payment, or when its app never says a word after the player came back. */
const answerOf = (payment: Promise<PaymentResult>) =>
  new Promise<PaymentResult | undefined>((resolve) => {
    let silence: ReturnType<typeof setTimeout> | undefined
    away = () => clearTimeout(silence)
    back = () => (silence = setTimeout(end, patience))
    const end = (result?: PaymentResult) => {
      clearTimeout(silence)
      away = back = () => {}
      resolve(result)
    }
    // Whoever cancels has nothing to be told.
    payment.then(end, () => end())
  })

/** The order in a channel; undefined when the player can choose another one. */
const orderBy = async (channel: WalletChannel, { itemId }: RechargeItem) => {
  const { app, missing } = channels[channel]
  if (!(await isInstalled(app[0], app[1]))) return void toast(missing)
  const endWaiting = showWaiting('创建订单中...')
  const reply = await createOrder(channel, itemId).catch(() => undefined)
  endWaiting()
  if (isAccepted(reply)) return reply
  toast(reply ? reply.error.usermsg : '当前无网络，请检查后重试')
}

const showResult = ({ serviceReady }: PaymentResult) => {
  const page = serviceReady ? 'rechargeSuccess' : 'rechargeFail'
  void navigateTo(`/pages/affair/${page}/${page}`)
}

const choose = async (): Promise<WalletChannel | undefined> =>
  offered[await actionSheet(offered.map((channel) => channels[channel]))]

/** The order of a purchase by WeChat or Alipay that went through. */
export const buyByWallet = async (
  item: RechargeItem,
  given?: WalletChannel,
): Promise<string | undefined> => {
  const channel = given ?? (await choose())
  if (!channel) return
  const order = await orderBy(channel, item)
  if (!order) return given ? undefined : buyByWallet(item)
  const payment = channels[channel].pay(orderInfo(order))
  // However late it ends, the player reads how; the page below then loads anew.
  payment.then(showResult, () => {})
  const result = await answerOf(payment)
  return result?.serviceReady ? (order.orderId ?? '') : undefined
}
