import { ownProfile } from '@/account/profile'
import { storage } from '@/kit'
import type { AppleOrder } from '@/store/stored'

/** Returns the stored orders. They stay on the phone after a sign-out: they may have been paid. */
const orders = () => storage.get('appleOrders') || {}
const keep = (id: string, order?: AppleOrder) =>
  storage.set('appleOrders', { ...orders(), [id]: order })

/** Returns the signed-in player's `tolvaneId`; undefined while no profile has loaded. */
const player = () => ownProfile()?.userBase.tolvaneId.toString()

export const noteOrder = (id: string, productId: string) => keep(id, { buyer: player(), productId })
/** Stores an order that Apple returns, but the phone doesn't know. Its buyer isn't known either. */
export const noteOrderFromApple = (id: string, productId: string) => {
  if (!orders()[id]) keep(id, { productId })
}
export const forgetOrder = (id: string) => keep(id)

export const pendingReceipt = (id: string) => orders()[id]?.receipt
/** Stores a receipt until it is known whether it was credited; without `receipt`, removes it. */
export const noteReceipt = (id: string, receipt?: string) => {
  const order = orders()[id]
  if (order) keep(id, { ...order, receipt })
}

/** Returns the orders of the signed-in player and those whose buyer isn't known. */
export const ownOrders = () =>
  Object.entries(orders()).flatMap(([id, order]) =>
    order && (order.buyer ?? player()) === player() ? [{ id, ...order }] : [],
  )
