import { readonly, ref } from 'vue'
import { $API } from '@/api'
import { isAccepted } from '@/records'
import { loadMoney } from '@/account/inquire'
import { diamonds, keepBalance } from '@/account/profile'
import { handlePurchase } from '@/components/money/purchase'
import { tellNoAnswer } from '@/server/request'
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

const ask = (batch: readonly GivenGift[]) =>
  $API.game
    .sendGift({ giftArr: JSON.stringify(batch.map(({ entry }) => entry)) })
    .catch(() => undefined)

/** On a line that needs longer a further tap is one of impatience, and would be paid as well. ms */
const impatience = 800

/** Buys and gives gifts. The server takes a batch whole or not at all. */
export const giftSending = ({ window, tooLow, onSent, isLate, onEnd }: GiftSending) => {
  const isWaiting = ref(false)
  /** After a lost answer the balance tells whether the gifts were paid, before others are. */
  let settle: (() => Promise<void>) | undefined
  const doubt = (batch: readonly GivenGift[]) => {
    const before = diamonds()
    const check = async () => {
      await loadMoney()
      if (settle !== check) return
      settle = undefined
      if (diamonds() < before) onSent(batch)
      else tellNoAnswer()
    }
    settle = check
    return check().catch(tellNoAnswer)
  }

  const collect = giftBatches(window, async (batch) => {
    const patience = setTimeout(() => (isWaiting.value = true), impatience)
    const reply = await ask(batch)
    clearTimeout(patience)
    isWaiting.value = false
    onEnd?.(batch)
    if (!reply) return doubt(batch)
    if (isLate?.() && !isAccepted(reply)) return
    const isPaid = handlePurchase(reply, {
      retry: () => batch.forEach(collect),
      event: tooLow,
      details: { ...batch[0].gift },
      fallback: '送礼失败',
    })
    if (!isPaid) return
    keepBalance(reply)
    onSent(batch)
  })
  return {
    isWaiting: readonly(isWaiting),
    give(given: GivenGift) {
      if (settle) void settle().catch(tellNoAnswer)
      else if (!isWaiting.value) collect(given)
    },
  }
}
