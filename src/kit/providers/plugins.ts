import { registerPlugin } from '@capacitor/core'

// Functions that the app needs from the providers' SDKs. Their native code needs the operator's
// accounts with the providers, so it is part of the operator's phone app. In a build for the local
// servers, `browser.ts` simulates it in browsers.
// All functions reject if the player cancels or the provider refuses.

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

/** Order data from the server, in the format of the provider. */
export type PaymentOrder = Readonly<Record<string, unknown>> | string

export interface PaymentResult {
  /** False if the provider accepted the order but can't carry it out. */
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
  /** Order id. The store returns it with the transaction. */
  readonly username: string
}

export interface AppleTransaction {
  /** "1" = purchased. */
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
  /** Rejects unless the store sells all of these products. */
  requestProducts(options: { readonly ids: readonly string[] }): Promise<void>
  /** The transaction stays open until `finish` is called. */
  purchase(purchase: ApplePurchase): Promise<AppleTransaction>
  openTransactions(): Promise<{ readonly transactions: readonly AppleTransaction[] }>
  finish(transaction: AppleTransaction): Promise<void>
}

type Simulations = typeof import('./browser')

/**
 * Registers a provider's SDK. Only builds for the local servers contain the simulation: it must
 * never get real orders or accounts.
 */
const register = <Plugin>(name: string, pick: (simulations: Simulations) => Plugin) =>
  registerPlugin<Plugin>(
    name,
    import.meta.env.SERVES_LOCALLY ? { web: async () => pick(await import('./browser')) } : {},
  )

export const Weixin = register<WeixinPlugin>('Weixin', ({ weixin }) => weixin)
export const Qq = register<QqPlugin>('Qq', ({ qq }) => qq)
export const Alipay = register<AlipayPlugin>('Alipay', ({ alipay }) => alipay)
export const Apple = register<ApplePlugin>('Apple', ({ apple }) => apple)
