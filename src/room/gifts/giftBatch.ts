import type { GiftCatalogItem, GiftSendEntry } from '@/records'

/**
 * An entry of a batch, with the data of its gift: when the reply arrives, the bag may no longer
 * contain the gift.
 */
export interface GivenGift {
  readonly entry: GiftSendEntry
  readonly gift: GiftCatalogItem
}

const isSameEntry = ({ entry: a }: GivenGift, { entry: b }: GivenGift) =>
  a.gId === b.gId && a.yUId === b.yUId && a.giftType === b.giftType && a.giftId === b.giftId

const sum = ({ gift, entry: first }: GivenGift, { entry: more }: GivenGift): GivenGift => {
  const count = first.giftCount + more.giftCount
  // Two quick taps on "all" must not give more than the bag contains.
  return { gift, entry: { ...first, giftCount: Math.min(count, gift.surplus_num ?? count) } }
}

/** Adds a gift to a batch. If the batch already has the same gift, increases its count. */
const addGift = (batch: readonly GivenGift[], given: GivenGift): readonly GivenGift[] =>
  batch.some((other) => isSameEntry(other, given))
    ? batch.map((other) => (isSameEntry(other, given) ? sum(other, given) : other))
    : [...batch, given]

/**
 * Collects gifts, and sends them as one batch: `window` ms after the first gift, but not before the
 * reply to the last batch.
 */
export const giftBatches = (
  window: number,
  send: (batch: readonly GivenGift[]) => Promise<unknown>,
) => {
  let batch: readonly GivenGift[] = []
  let timer: ReturnType<typeof setTimeout> | undefined
  let lastReply: Promise<unknown> | undefined
  const sendAll = async () => {
    await lastReply
    const full = batch
    batch = []
    timer = undefined
    if (full.length) lastReply = Promise.allSettled([send(full)])
  }
  return {
    collect(given: GivenGift) {
      // Don't use `useDelay` here: it would cancel the timer when the panel is removed, and the
      // gifts would never be sent.
      timer ??= setTimeout(sendAll, window)
      batch = addGift(batch, given)
    },
    /** Call with refused gifts: removes the same gifts from the batch that is being collected. */
    drop(refused: readonly GivenGift[]) {
      batch = batch.filter((given) => !refused.some((other) => isSameEntry(other, given)))
    },
  }
}
