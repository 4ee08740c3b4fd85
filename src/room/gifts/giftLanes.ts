import type { GiftShowItem } from '@/store'
import { shareEqual } from '@/store/share'

type Same = (shown: GiftShowItem, gift: GiftShowItem) => boolean

const isSameGift: Same = (shown, gift) =>
  shown.fromUser === gift.fromUser && shown.toUser === gift.toUser && shown.giftId === gift.giftId

/** Whether two gifts are equal except for their count and message id. */
const isRepeated: Same = (shown, gift) =>
  shareEqual(shown, { ...gift, giftNum: shown.giftNum, mId: shown.mId }) === shown

export interface Placing {
  /** Index of the lane: 0 or 1. */
  readonly lane: number
  /** Whether the lane already shows this gift: then only its count grows. */
  readonly isAlreadyShown: boolean
  readonly gift: GiftShowItem
}

/**
 * Chooses one of two lanes for a gift: a lane that shows the same gift, else a free lane, else the
 * lane `turn`, whose gift is replaced.
 */
export const placeGift = (
  lanes: readonly (GiftShowItem | undefined)[],
  turn: number,
  gift: GiftShowItem,
): Placing => {
  const free = lanes.indexOf(undefined)
  const isSame = free < 0 ? isSameGift : isRepeated
  const same = lanes.findIndex((shown) => shown && isSame(shown, gift))
  if (same < 0) return { lane: free < 0 ? turn : free, isAlreadyShown: false, gift }
  const giftNum = (lanes[same]?.giftNum ?? 0) + gift.giftNum
  return { lane: same, isAlreadyShown: true, gift: { ...gift, giftNum } }
}
