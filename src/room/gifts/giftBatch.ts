import type { GiftCatalogItem, GiftSendEntry } from '@/records'

/** One entry of a batch with the row of the gift: by the time of the reply no list may hold it. */
export interface GivenGift {
  readonly entry: GiftSendEntry
  readonly gift: GiftCatalogItem
}

const isSameEntry = ({ entry: a }: GivenGift, { entry: b }: GivenGift) =>
  a.gId === b.gId && a.yUId === b.yUId && a.giftType === b.giftType && a.giftId === b.giftId

const sum = ({ gift, entry: first }: GivenGift, { entry: more }: GivenGift): GivenGift => {
  const count = first.giftCount + more.giftCount
  // Two quick taps on "all" still give only what the bag holds.
  return { gift, entry: { ...first, giftCount: Math.min(count, gift.surplus_num ?? count) } }
}

/** Adds a gift; equal ones count together in the place of the first. */
const addGift = (batch: readonly GivenGift[], given: GivenGift): readonly GivenGift[] =>
  batch.some((other) => isSameEntry(other, given))
    ? batch.map((other) => (isSameEntry(other, given) ? sum(other, given) : other))
    : [...batch, given]

/**
 * Collects what is given within `window` ms after a first gift, or while the last batch has no answer,
 * and sends it as one batch.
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
      // It goes out even when the panel has closed by then.
      timer ??= setTimeout(sendAll, window)
      batch = addGift(batch, given)
    },
    /** Leaves out what was just refused. */
    drop(refused: readonly GivenGift[]) {
      batch = batch.filter((given) => !refused.some((other) => isSameEntry(other, given)))
    },
  }
}
