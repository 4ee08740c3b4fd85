import {
  type GameMessage,
  type GiftCatalogItem,
  type GiftMessage,
  isSet,
  type Sent,
} from '@/records'
import { type GiftShowItem, useGame } from '@/store'

/** Labels and portraits of who gave a gift to whom. */
export type GiftParties = Pick<GiftShowItem, 'fromUser' | 'fromAvat' | 'toUser' | 'toAvat'>

/**
 * A gift whose `isSvga` comes as a text is a banner. This is decided before flags are made numbers:
 * those of a card game are so by now, whatever was sent.
 */
export const decideScreen = (message: Sent<GameMessage>): Sent<GameMessage> => {
  const { isSvga } = message as Partial<Sent<GiftMessage>>
  return typeof isSvga === 'string' ? { ...message, ...{ isFull: 0 } } : message
}

const fillsScreen = ({ isSvga, isFull }: GiftMessage) => isSvga === 1 && isFull === 1

/** The message tells the names as a sentence: sender, verb, receiver. */
const plainNames = ([fromUser = '', , toUser = '']: readonly string[]) => ({ fromUser, toUser })

/** In some rooms a label stands before the sender's name. */
const labelledNames = (words: readonly string[]) => ({
  fromUser: words.length > 3 ? words[0] + words[1] : words[0],
  toUser: words.at(-1) ?? '',
})

/** A gift that a room message tells of. */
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

/** A gift that the player has just given; `picture` is its local copy. */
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

/** So many gifts of others wait for the screen: each fills it for seconds. Banners tell of all. */
const longestQueue = 10

/** Queues a gift for the room page. One with an address of its animation fills the screen. */
export const showGift = (item: GiftShowItem) => {
  const game = useGame()
  if (item.picUrl === undefined) return game.pushWaitGiftList(item)
  game.pushWaitSvgaGiftList(item)
  // The first one plays; the own ones have no message.
  const waiting = game.waitFullSvgaGiftList.slice(1).filter(({ mId }) => mId)
  if (!item.mId || waiting.length < longestQueue) game.pushWaitFullSvgaGiftList(item)
}
