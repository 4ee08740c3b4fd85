import { $API } from '@/api'
import { ApiErrno, type BalanceReply } from '@/records'
import { keepBalance } from '@/account/profile'
import { handlePurchase } from '@/account/purchase'
import { giftBatches, type GivenGift } from './giftBatch'

export interface GiftSending {
  /** Gifts given within this time after a first one go out together. ms */
  readonly window: number
  /** Usage event of a balance that is too low. */
  readonly tooLow?: string
  readonly onSent: (batch: readonly GivenGift[], reply: BalanceReply) => void
  /** Whoever gave has gone on: a refusal opens nothing any more. */
  readonly isLate?: () => boolean
  /** The request has ended, whatever came of it. */
  readonly onEnd?: (batch: readonly GivenGift[]) => void
}

const ask = (batch: readonly GivenGift[]) =>
  $API.game
    .sendGift({ giftArr: JSON.stringify(batch.map(({ entry }) => entry)) })
    .catch(() => undefined)

/** Buys and gives gifts. The server takes a batch whole or not at all. */
export const giftSending = ({ window, tooLow, onSent, isLate, onEnd }: GiftSending) => {
  const give = giftBatches(window, async (batch) => {
    const reply = await ask(batch)
    onEnd?.(batch)
    if (!reply) return
    if (isLate?.() && reply.error.errno !== ApiErrno.ok) return
    const isPaid = handlePurchase(reply, {
      retry: () => batch.forEach(give),
      event: tooLow,
      details: { ...batch[0].gift },
      fallback: '送礼失败',
    })
    if (!isPaid) return
    keepBalance(reply)
    onSent(batch, reply)
  })
  return give
}
