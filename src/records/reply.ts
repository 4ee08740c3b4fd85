/** Most servers send ids as numbers, some as texts. In page addresses, all ids are texts. */
export type Id = number | string

export const sameId = (a: Id, b: Id) => `${a}` === `${b}`

/** A flag in a reply: most servers send a number, some a text. */
export type Flag = 0 | 1 | '0' | '1'

export const isSet = (flag: Flag | undefined) => Number(flag) === 1

/** Diamonds that are missing for a purchase, and the gold diamonds that can replace them. */
export interface MixedPaymentOffer {
  readonly surplusNormalCoin: number
  readonly needTransGoldCoinNums: number
}

/** Result codes of the game server that the app checks for. Any other code is a failure. */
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
   * The request's `requestId`, as a sign that the server carries out a repeated request only once.
   * Without it, the app normally doesn't repeat changes by itself.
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
 * A reply of the game server: its content is beside `error`. Check `isAccepted` first: only
 * accepted replies are complete.
 */
export type ApiReply<Payload = void> = Payload extends void
  ? Accepted | Refused
  : (Accepted & Payload) | (Refused & Partial<Payload>)

export type AcceptedReply<Reply extends ApiReply> = Extract<Reply, Accepted>

/** Whether the game server has done what was requested; false if there was no reply. */
export const isAccepted = <Reply extends ApiReply>(
  reply: Reply | undefined,
): reply is AcceptedReply<Reply> => reply?.error.errno === ApiErrno.ok

/** Result codes of the messaging server that the app checks for. */
export const ImCode = { ok: 200, kickedOut: 440, offlineTooLong: 441 } as const

/** Reply of the messaging server. `data` "ping" = nothing new, or the player isn't in the room. */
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
