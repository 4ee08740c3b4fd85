import type { Flag } from './reply'

/** Somebody whom the player invited, and how far he has come. */
export interface InviteRecord {
  /** may be empty */
  readonly portraitUrl: string
  readonly nickName: string
  readonly isRegister: Flag
  /** He has played his first three games. */
  readonly isPlayGame: Flag
}

export interface InviteListReply {
  readonly inviteList: readonly InviteRecord[]
  /** diamonds earned */
  readonly totalBonus: number
  readonly beMasterNeedNums: number
}

/** The player's own code and its picture. */
export interface OwnInviteReply {
  readonly invateCode: string
  readonly invateQRCode: string
}

export interface QrcodeReply {
  readonly qrcodeList: readonly { readonly img: string }[]
}
