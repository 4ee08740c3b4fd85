import { Capacitor } from '@capacitor/core'
import {
  Alipay,
  Apple,
  Qq,
  Weixin,
  type ApplePurchase,
  type AppleTransaction,
  type CustomerChat,
  type PaymentOrder,
  type PaymentResult,
  type ShareCard,
} from './plugins'

export type {
  ApplePurchase,
  AppleTransaction,
  CustomerChat,
  PaymentOrder,
  PaymentResult,
  ShareCard,
}

const plugins = { weixin: 'Weixin', qq: 'Qq', alipay: 'Alipay', apple: 'Apple' } as const

/** Whether this build of the app supports a provider. */
export const hasProvider = (name: keyof typeof plugins) =>
  Capacitor.isPluginAvailable(plugins[name])

const signIns = {
  weixin: () => Weixin.signIn(),
  qq: () => Qq.signIn(),
  apple: () => Apple.signIn(),
}

/** Returns the player's credential. Rejects if the player cancels or the provider refuses. */
export const signInWith = <Provider extends keyof typeof signIns>(provider: Provider) =>
  signIns[provider]() as ReturnType<(typeof signIns)[Provider]>

const payments = {
  wxpay: (order: PaymentOrder): Promise<PaymentResult> => Weixin.pay({ order }),
  alipay: (order: PaymentOrder): Promise<PaymentResult> => Alipay.pay({ order }),
  apple: (order: ApplePurchase): Promise<AppleTransaction> => Apple.purchase(order),
}

/**
 * Lets the player pay. Rejects if the player cancels or the provider refuses. A `PaymentResult` can
 * still report a failure: then its `serviceReady` is false.
 */
export const pay = <Provider extends keyof typeof payments>(
  provider: Provider,
  order: Parameters<(typeof payments)[Provider]>[0],
) => payments[provider](order as never) as ReturnType<(typeof payments)[Provider]>

/** Steps before and after `pay` for an Apple purchase. */
export const appleStore = {
  requestProducts: (ids: readonly string[]) => Apple.requestProducts({ ids }),
  openTransactions: async () => (await Apple.openTransactions()).transactions,
  finish: (transaction: AppleTransaction) => Apple.finish(transaction),
}

/** Resolves when the card was sent, otherwise rejects. */
export const share = (card: ShareCard): Promise<void> =>
  (card.provider === 'weixin' ? Weixin : Qq).share(card)

export const openCustomerChat = (chat: CustomerChat): Promise<void> => Weixin.openCustomerChat(chat)
