import type { Flag } from './reply'
import type { UserRecord } from './user'

/** Outcome of a sign-in. Apple's comes as the payload of the messaging server. */
export interface SignIn {
  /** The account key; empty while a phone number has to be bound first. */
  readonly uId: string
  /** 1 = a new account, whose profile is still to be completed */
  readonly needReg: Flag
  readonly needBindPhone: Flag
  /** 1 = the player should be offered to bind WeChat */
  readonly needBindThird?: Flag
}

export interface PictureReply {
  readonly picKey: string
  readonly picUrl: string
}

export interface UpdateReply {
  readonly user: UserRecord
}
