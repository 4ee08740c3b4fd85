import { storage } from '@/kit'
import type { LuckyBag } from '@/store/stored'

const bags = () => storage.get('luckyBags') || {}
export const bagOf = (order: string) => bags()[order]

/** The orders of bags whose prizes nobody has seen yet, the newest first. */
export const unopenedBags = () =>
  Object.keys(bags()).sort((one, other) => bagOf(other)!.notedAt - bagOf(one)!.notedAt)

/**
 * From before the payment on: the system may end the app behind the one that takes the money, and that
 * one may reject what went through.
 */
export const noteBag = (order: string, news?: Pick<LuckyBag, 'isPaid' | 'isRefused'>) => {
  const bag = { notedAt: Date.now(), ...bagOf(order), ...news }
  if (order) storage.set('luckyBags', { ...bags(), [order]: bag })
}
export const forgetBag = (order: string) =>
  storage.set('luckyBags', { ...bags(), [order]: undefined })
