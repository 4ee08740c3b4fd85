/** Most ids come as numbers, some as texts, and routes make texts of all. */
export type Id = number | string

export const sameId = (a: Id, b: Id) => `${a}` === `${b}`

/** A flag as the servers send it: mostly the numbers 0 and 1, in some replies their texts. */
export type Flag = 0 | 1 | '0' | '1'

export const isSet = (flag: Flag | undefined) => Number(flag) === 1

/** What a purchase still needs when gold diamonds can make up for missing diamonds. */
export interface MixedPaymentOffer {
  readonly surplusNormalCoin: number
  readonly needTransGoldCoinNums: number
}

/** Outcome codes of the game server that callers act upon; any other code is a failure. */
export const ApiErrno = {
  ok: 200,
  accepted: 201,
  balanceTooLow: 433,
  mixedPayment: 435,
  gameRunning: 451,
  refused: 500,
} as const

interface Outcome {
  readonly errno: number
  readonly errmsg: string
  readonly usermsg: string
  readonly data?: MixedPaymentOffer
}

interface WithRequestId {
  /**
   * The one that a change came with, from a server that does the change once, however often it comes.
   * Only such a server is sent it again by the app itself.
   */
  readonly requestId?: string
}

interface Accepted extends WithRequestId {
  readonly error: Outcome & { readonly errno: typeof ApiErrno.ok }
}

interface Refused extends WithRequestId {
  readonly error: Outcome
}

/**
 * A reply of the game server: the payload stands beside `error`. Only an accepted one has all of
 * it, so ask `isAccepted` first.
 */
export type ApiReply<Payload = void> = Payload extends void
  ? Accepted | Refused
  : (Accepted & Payload) | (Refused & Partial<Payload>)

/** Did the game server do what it was asked for? A lost answer counts as a no. */
export const isAccepted = <Reply extends ApiReply>(
  reply: Reply | undefined,
): reply is Extract<Reply, Accepted> => reply?.error.errno === ApiErrno.ok

/** Outcome codes of the messaging server that callers act upon. */
export const ImCode = { ok: 200, kickedOut: 440, offlineTooLong: 441 } as const

/** Envelope of every reply of the messaging server; "ping" means that there is nothing new. */
export interface ImReply<T = unknown> extends WithRequestId {
  readonly code: number
  readonly message: string
  readonly data: T | 'ping'
}

export interface WalletReply {
  readonly coinNum: number
  readonly haveRecharge: Flag
}

export interface VoiceTokenReply {
  readonly accessToken: string
}
