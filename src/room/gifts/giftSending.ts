import { readonly, ref } from 'vue'
import { $API } from '@/api'
import { useIsOnTop } from '@/kit'
import { type GiftCatalogItem, isAccepted } from '@/records'
import { bagGift, diamonds } from '@/account/means'
import { pay } from '@/account/paying'
import { goldRate } from '@/account/profile'
import { handlePurchase, isGoldOffered } from '@/payment/purchase'
import { giftBatches, type GivenGift } from './giftBatch'

export interface GiftSending {
  /** Time for which gifts are collected before they are sent together, in ms. */
  readonly window: number
  /** Usage event for a balance that is too low. */
  readonly tooLow?: string
  readonly onSent: (batch: readonly GivenGift[]) => void
  /** Whether the panel has been removed from the page: then a refusal is ignored. */
  readonly isPanelGone?: () => boolean
  /** Called when the request has ended, whether it succeeded or not. */
  readonly onEnd?: (batch: readonly GivenGift[]) => void
}

/**
 * Returns a text that identifies a gift in the name of a purchase. Ids give the same text as
 * numbers and as strings. The account key is left out: it is secret, and the name is stored.
 */
const nameOf = ({ entry }: GivenGift) =>
  [entry.gId, entry.yUId, entry.giftType, entry.giftId, entry.giftCount].join()

/**
 * Returns the balance that shows after a lost reply whether a batch was paid: diamonds, or the
 * number of one gift in the bag. One balance is enough, because the server accepts a batch
 * completely or not at all.
 */
const meansOf = (batch: readonly GivenGift[]) => {
  const sum = (gifts: readonly GivenGift[], worth: (gift: GiftCatalogItem) => number) =>
    gifts.reduce((total, { gift, entry }) => total + worth(gift) * entry.giftCount, 0)
  const bought = batch.filter(({ entry }) => entry.giftType === 1)
  if (bought.length) {
    const price = sum(bought, (gift) => Number(gift.coin_num))
    const gold = sum(bought, (gift) => Number(gift.gold_coin_num))
    // `price` is the part in blue diamonds: only that part can be paid with gold diamonds instead.
    return { ...diamonds(price + goldRate * gold), price }
  }
  const { giftId } = batch[0].entry
  return bagGift(
    giftId,
    sum(
      batch.filter(({ entry }) => entry.giftId === giftId),
      () => 1,
    ),
  )
}

/** Time without a reply after which taps are ignored, in ms: impatient taps would pay again. */
const tapsIgnoredAfter = 800

/** Buys and gives gifts. */
export const giftSending = ({ window, tooLow, onSent, isPanelGone, onEnd }: GiftSending) => {
  const isWaiting = ref(false)
  const isOnTop = useIsOnTop()
  let latest: readonly GivenGift[] | undefined

  const send = async (batch: readonly GivenGift[]): Promise<void> => {
    // While the player is asked to pay with gold diamonds, drop gifts from earlier taps: the server
    // could treat a request for them as the player's consent.
    if (isGoldOffered()) return
    latest = batch
    const lockTimer = setTimeout(() => (isWaiting.value = true), tapsIgnoredAfter)
    const giftArr = JSON.stringify(batch.map(({ entry }) => entry))
    const reply = await pay({
      what: `gifts ${batch.map(nameOf).join(' ')}`,
      means: meansOf(batch),
      send: (requestId) => $API.game.sendGift({ giftArr, requestId }),
      whereToCheck: '余额和礼物背包',
      onLateSuccess: () => onSent(batch),
    })
    clearTimeout(lockTimer)
    if (latest === batch) isWaiting.value = false
    onEnd?.(batch)
    if (!reply || (isPanelGone?.() && !isAccepted(reply))) return
    const isPaid = handlePurchase(reply, {
      isHere: isOnTop,
      retry: () => send(batch),
      event: tooLow,
      details: { ...batch[0].gift },
      fallback: '送礼失败',
    })
    if (isPaid) onSent(batch)
    // Drop the same gifts if the player tapped again before the refusal arrived.
    else drop(batch)
  }
  const { collect, drop } = giftBatches(window, send)
  return {
    isWaiting: readonly(isWaiting),
    give(given: GivenGift) {
      if (!isWaiting.value) collect(given)
    },
  }
}
