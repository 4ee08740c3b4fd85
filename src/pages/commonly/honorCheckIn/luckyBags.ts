import { storage } from '@/kit'
import type { LuckyBag } from '@/store/stored'

const bags = () => storage.get('luckyBags') || {}
export const bagOf = (order: string) => bags()[order]

/** Returns the order ids of all stored lucky bags, newest first. Some may be unpaid. */
export const unopenedBags = () =>
  Object.keys(bags()).sort((one, other) => bagOf(other)!.notedAt - bagOf(one)!.notedAt)

/**
 * Stores a lucky bag, or adds `news` to a stored one. Call before the payment starts: the phone may
 * end the app while the wallet is open, and the wallet may reject a payment that has succeeded.
 */
export const noteBag = (order: string, news?: Pick<LuckyBag, 'isPaid' | 'isRefused'>) => {
  const bag = { notedAt: Date.now(), ...bagOf(order), ...news }
  if (order) storage.set('luckyBags', { ...bags(), [order]: bag })
}
export const forgetBag = (order: string) =>
  storage.set('luckyBags', { ...bags(), [order]: undefined })
