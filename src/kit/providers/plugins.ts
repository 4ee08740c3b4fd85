import { registerPlugin } from '@capacitor/core'

// What the app needs of each provider's SDK. The native halves need the operator's own accounts with
// the providers, so they belong to his phone shell. In a build for the local servers `browser.ts`
// plays their part.
// Every call rejects when the player cancels or the provider refuses.

export interface WeixinCredential {
  /** Authorisation code for the server. */
  readonly code: string
}

export interface QqCredential {
  readonly accessToken: string
  readonly openId: string
  readonly nickname: string
  readonly headimgurl: string
  readonly gender_type: string
}

export interface AppleCredential {
  readonly openId: string
  readonly identityToken: string
}

/** The provider's order data, just as the server gave it. */
export type PaymentOrder = Readonly<Record<string, unknown>> | string

export interface PaymentResult {
  /** False when the channel took the order but can't carry it out. */
  readonly serviceReady: boolean
}

export interface ShareCard {
  readonly provider: 'weixin' | 'qq'
  readonly scene?: 'WXSceneSession' | 'WXSceneTimeline'
  readonly type?: number | string
  readonly title?: string
  readonly summary?: string
  readonly href?: string
  readonly imageUrl?: string
}

export interface CustomerChat {
  readonly corpid: string
  readonly url: string
}

export interface ApplePurchase {
  readonly productId: string
  /** Comes back with the transaction: the order id. */
  readonly username: string
}

export interface AppleTransaction {
  /** "1" means purchased. */
  readonly transactionState: string
  readonly transactionReceipt: string
  readonly transactionIdentifier: string
  readonly payment: ApplePurchase
}

export interface WeixinPlugin {
  signIn(): Promise<WeixinCredential>
  pay(options: { readonly order: PaymentOrder }): Promise<PaymentResult>
  share(card: ShareCard): Promise<void>
  openCustomerChat(chat: CustomerChat): Promise<void>
}

export interface QqPlugin {
  signIn(): Promise<QqCredential>
  share(card: ShareCard): Promise<void>
}

export interface AlipayPlugin {
  pay(options: { readonly order: PaymentOrder }): Promise<PaymentResult>
}

export interface ApplePlugin {
  signIn(): Promise<AppleCredential>
  /** Rejects when the store doesn't sell one of them. */
  requestProducts(options: { readonly ids: readonly string[] }): Promise<void>
  /** The transaction stays open until it is finished. */
  purchase(purchase: ApplePurchase): Promise<AppleTransaction>
  openTransactions(): Promise<{ readonly transactions: readonly AppleTransaction[] }>
  finish(transaction: AppleTransaction): Promise<void>
}

type Simulations = typeof import('./browser')

/** A provider's SDK. Real orders and accounts must never meet its part as a browser plays it. */
const register = <Plugin>(name: string, pick: (simulations: Simulations) => Plugin) =>
  registerPlugin<Plugin>(
    name,
    import.meta.env.SERVES_LOCALLY ? { web: async () => pick(await import('./browser')) } : {},
  )

export const Weixin = register<WeixinPlugin>('Weixin', ({ weixin }) => weixin)
export const Qq = register<QqPlugin>('Qq', ({ qq }) => qq)
export const Alipay = register<AlipayPlugin>('Alipay', ({ alipay }) => alipay)
export const Apple = register<ApplePlugin>('Apple', ({ apple }) => apple)
