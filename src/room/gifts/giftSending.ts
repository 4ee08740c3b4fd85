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
  /** Gifts given within this time after a first one go out together. ms */
  readonly window: number
  /** Usage event of a balance that is too low. */
  readonly tooLow?: string
  readonly onSent: (batch: readonly GivenGift[]) => void
  /** Whoever gave has gone on: a refusal opens nothing any more. */
  readonly isLate?: () => boolean
  /** The request has ended, whatever came of it. */
  readonly onEnd?: (batch: readonly GivenGift[]) => void
}

/** It is written down: without the account key, and the same whether ids come as numbers or as texts. */
const nameOf = ({ entry }: GivenGift) =>
  [entry.gId, entry.yUId, entry.giftType, entry.giftId, entry.giftCount].join()

/** What tells after a lost answer whether a batch was given: the server takes it whole or not at all. */
const meansOf = (batch: readonly GivenGift[]) => {
  const sum = (gifts: readonly GivenGift[], worth: (gift: GiftCatalogItem) => number) =>
    gifts.reduce((total, { gift, entry }) => total + worth(gift) * entry.giftCount, 0)
  const bought = batch.filter(({ entry }) => entry.giftType === 1)
  if (bought.length) {
    const price = sum(bought, (gift) => Number(gift.coin_num))
    const gold = sum(bought, (gift) => Number(gift.gold_coin_num))
    // What costs gold diamonds anyway is never offered for them.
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

/** On a line that needs longer a further tap is one of impatience, and would be paid as well. ms */
const lockDelay = 800

/** Buys and gives gifts. */
export const giftSending = ({ window, tooLow, onSent, isLate, onEnd }: GiftSending) => {
  const isWaiting = ref(false)
  const isOnTop = useIsOnTop()
  let latest: readonly GivenGift[] | undefined

  const send = async (batch: readonly GivenGift[]): Promise<void> => {
    // Tapped before he saw the question: a server could take it for his yes.
    if (isGoldOffered()) return
    latest = batch
    const lockTimer = setTimeout(() => (isWaiting.value = true), lockDelay)
    const giftArr = JSON.stringify(batch.map(({ entry }) => entry))
    const reply = await pay({
      what: `gifts ${batch.map(nameOf).join(' ')}`,
      means: meansOf(batch),
      send: (requestId) => $API.game.sendGift({ giftArr, requestId }),
      look: '余额和礼物背包',
      late: () => onSent(batch),
    })
    clearTimeout(lockTimer)
    if (latest === batch) isWaiting.value = false
    onEnd?.(batch)
    if (!reply || (isLate?.() && !isAccepted(reply))) return
    const isPaid = handlePurchase(reply, {
      isHere: isOnTop,
      retry: () => send(batch),
      event: tooLow,
      details: { ...batch[0].gift },
      fallback: '送礼失败',
    })
    if (isPaid) onSent(batch)
    // The same tapped again before he could read the answer.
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
