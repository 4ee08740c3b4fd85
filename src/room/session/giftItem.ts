import {
  type GameMessage,
  type GiftCatalogItem,
  type GiftMessage,
  isSet,
  type Sent,
} from '@/records'
import { type GiftShowItem, useGame } from '@/store'

/** Names and portraits of the sender and the receiver of a gift. */
export type GiftParties = Pick<GiftShowItem, 'fromUser' | 'fromAvat' | 'toUser' | 'toAvat'>

/**
 * Sets `isFull` to 0 if the server has sent `isSvga` as a string: such gifts have no full-screen
 * animation. Call before `received`, which converts these strings to numbers. Messages of card
 * games are already converted, so they are never changed.
 */
export const correctFullScreenFlag = (message: Sent<GameMessage>): Sent<GameMessage> => {
  const { isSvga } = message as Partial<Sent<GiftMessage>>
  return typeof isSvga === 'string' ? { ...message, ...{ isFull: 0 } } : message
}

const fillsScreen = ({ isSvga, isFull }: GiftMessage) => isSvga === 1 && isFull === 1

/** Returns the names in a message of the form "sender verb receiver". */
const plainNames = ([fromUser = '', , toUser = '']: readonly string[]) => ({ fromUser, toUser })

/** Returns the names in a message that may have a label before the sender's name. */
const labelledNames = (words: readonly string[]) => ({
  fromUser: words.length > 3 ? words[0] + words[1] : words[0],
  toUser: words.at(-1) ?? '',
})

/** Returns the gift in a message. `hasLabels`: the sender's name in banners may have a label. */
export const receivedGift = (gift: GiftMessage, hasLabels = false): GiftShowItem => {
  const isFull = fillsScreen(gift)
  const words = gift.content.split(' ')
  return {
    ...(hasLabels && !isFull ? labelledNames(words) : plainNames(words)),
    mId: gift.mId,
    fromAvat: gift.user.userBase.cdnPortraitUrl,
    toAvat: gift.yuser.userBase.cdnPortraitUrl,
    giftId: gift.giftId,
    giftName: gift.name,
    giftNum: gift.giftCount,
    giftImg: gift.picThumb,
    isSvga: gift.isSvga,
    giftIndex: gift.isSvga ? gift.picIndex : '',
    ...(isFull && { picUrl: gift.picUrl }),
  }
}

/** Returns a gift that the player has just given. `picture` replaces the picture from the shop. */
export const ownGift = (
  gift: GiftCatalogItem,
  giftNum: number,
  parties: GiftParties,
  picture = gift.pic_thumb,
): GiftShowItem => ({
  ...parties,
  mId: 0,
  giftId: gift.gift_id,
  giftName: gift.name,
  giftNum,
  giftImg: picture,
  isSvga: isSet(gift.isSvga) ? 1 : 0,
  giftIndex: gift.picIndex,
  ...(isSet(gift.isSvga) && { picUrl: gift.pic_url }),
})

/** Limit of other players' gifts that wait for their full-screen animation, which takes seconds. */
const longestQueue = 10

/**
 * Queues the banner of a gift and, if it has `picUrl`, its full-screen animation. Animations of
 * other players' gifts are dropped while `longestQueue` of them wait.
 */
export const showGift = (item: GiftShowItem) => {
  const game = useGame()
  if (item.picUrl === undefined) return game.pushWaitGiftList(item)
  game.pushWaitSvgaGiftList(item)
  // Don't count the first gift, which is playing, and the player's own gifts, whose `mId` is 0.
  const waiting = game.waitFullSvgaGiftList.slice(1).filter(({ mId }) => mId)
  if (!item.mId || waiting.length < longestQueue) game.pushWaitFullSvgaGiftList(item)
}
