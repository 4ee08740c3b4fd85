import { site } from './site'

/** Returns the invite code: the player's number in base 36, which is short and never changes. */
export const codeOfNumber = (tolvaneId: number): string => tolvaneId.toString(36).toUpperCase()

/** Returns the address of a QR code that opens the player's invitation. */
export const inviteQrCode = (tolvaneId: number): string =>
  `${site.origin}/content/qr/${codeOfNumber(tolvaneId)}.png`
