import type { Flag } from './reply'
import type { UserRecord } from './user'

/** Result of a sign-in. For sign-ins with Apple, the messaging server sends it as `data`. */
export interface SignIn {
  /** The account key; "" until the player has linked a phone number, if that is required. */
  readonly uId: string
  /** 1 = a new account without a complete profile. */
  readonly needReg: Flag
  readonly needBindPhone: Flag
  /** 1 = suggest that the player links WeChat. */
  readonly needBindThird?: Flag
}

export interface PictureReply {
  readonly picKey: string
  readonly picUrl: string
}

export interface UpdateReply {
  readonly user: UserRecord
}
