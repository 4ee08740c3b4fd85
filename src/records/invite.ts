import type { Flag } from './reply'

/** A person whom the player has invited, and what this person has done since. */
export interface InviteRecord {
  /** May be "". */
  readonly portraitUrl: string
  readonly nickName: string
  readonly isRegister: Flag
  /** 1 = the invited person has played three games. */
  readonly isPlayGame: Flag
}

export interface InviteListReply {
  readonly inviteList: readonly InviteRecord[]
  /** Number of diamonds that the player has earned by inviting people. */
  readonly totalBonus: number
  readonly beMasterNeedNums: number
}

/** The player's invitation code, as text and as a QR code. */
export interface OwnInviteReply {
  readonly invateCode: string
  readonly invateQRCode: string
}

export interface QrcodeReply {
  readonly qrcodeList: readonly { readonly img: string }[]
}
