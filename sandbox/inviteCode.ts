import { site } from './site'

/** The code is the player's number in another base: short, and the same for good. */
export const codeOfNumber = (tolvaneId: number): string => tolvaneId.toString(36).toUpperCase()

/** A picture to scan, which leads to the invitation of the player. */
export const inviteQrCode = (tolvaneId: number): string =>
  `${site.origin}/content/qr/${codeOfNumber(tolvaneId)}.png`
