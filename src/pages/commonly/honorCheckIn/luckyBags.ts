import { storage } from '@/kit'

/** What is not paid after so long never will be. ms */
const patience = 24 * 3600_000

/** By order: when it was made, or 0 once the phone has heard that it is paid. */
const bags = (): Readonly<Record<string, number | undefined>> => {
  const kept = storage.get('unopenedBag')
  // Earlier versions kept one order that was paid.
  if (typeof kept !== 'object') return kept ? { [kept]: 0 } : {}
  return kept
}
const keep = (order: string, since?: number) => {
  if (order) storage.set('unopenedBag', { ...bags(), [order]: since })
}

/** Lucky bags that were paid, or may have been, and whose prizes nobody has seen yet. */
export const unopenedBags = () => Object.keys(bags())
export const isUnopened = (order: string) => order in bags()

/** Before the payment: the system may end the app behind the one that takes the money. */
export const noteBag = (order: string) => keep(order, Date.now())
export const notePaid = (order: string) => keep(order, 0)
export const forgetBag = (order: string) => keep(order)

/**
 * The server says that a bag is not paid. False when the phone has heard that it is: otherwise the
 * player may never have paid, and needs no word about it.
 */
export const acceptRefusal = (order: string) => {
  const since = bags()[order]
  if (since && Math.abs(Date.now() - since) > patience) forgetBag(order)
  return !!since
}
