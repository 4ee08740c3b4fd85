import type { GiftShowItem } from '@/store'
import { shareEqual } from '@/store/share'

type Same = (shown: GiftShowItem, gift: GiftShowItem) => boolean

const isSameGift: Same = (shown, gift) =>
  shown.fromUser === gift.fromUser && shown.toUser === gift.toUser && shown.giftId === gift.giftId

/** Equal in everything but the count and the message that told of it. */
const isRepeated: Same = (shown, gift) =>
  shareEqual(shown, { ...gift, giftNum: shown.giftNum, mId: shown.mId }) === shown

export interface Placing {
  /** 0 or 1 */
  readonly lane: number
  /** The banner counts on instead of showing another gift. */
  readonly isMore: boolean
  readonly gift: GiftShowItem
}

/**
 * The lane of two that shows a gift: the one that shows the same already, a free one, or else the
 * one whose turn it is to make room.
 */
export const placeGift = (
  lanes: readonly (GiftShowItem | undefined)[],
  turn: number,
  gift: GiftShowItem,
): Placing => {
  const free = lanes.indexOf(undefined)
  const isSame = free < 0 ? isSameGift : isRepeated
  const same = lanes.findIndex((shown) => shown && isSame(shown, gift))
  if (same < 0) return { lane: free < 0 ? turn : free, isMore: false, gift }
  const giftNum = (lanes[same]?.giftNum ?? 0) + gift.giftNum
  return { lane: same, isMore: true, gift: { ...gift, giftNum } }
}
