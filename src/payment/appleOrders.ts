import { ownProfile } from '@/account/profile'
import { storage } from '@/kit'
import type { AppleOrder } from '@/store/stored'

/** They outlive the app and the session: somebody has paid for them. */
const orders = () => storage.get('appleOrders') || {}
const keep = (id: string, order?: AppleOrder) =>
  storage.set('appleOrders', { ...orders(), [id]: order })

const player = () => `${ownProfile()?.userBase.tolvaneId}`

export const noteOrder = (id: string, productId: string) => keep(id, { buyer: player(), productId })
/** One that Apple has kept: the phone may have lost its note of it, and of who has bought it. */
export const noteFoundOrder = (id: string, productId: string) => {
  if (!orders()[id]) keep(id, { productId })
}
export const forgetOrder = (id: string) => keep(id)

export const pendingReceipt = (id: string) => orders()[id]?.receipt
/** Without a receipt its answer has come. */
export const noteReceipt = (id: string, receipt?: string) => {
  const order = orders()[id]
  if (order) keep(id, { ...order, receipt })
}

/** Those of the player who is signed in, as far as anybody knows. */
export const ownOrders = () =>
  Object.entries(orders()).flatMap(([id, order]) =>
    order && (order.buyer ?? player()) === player() ? [{ id, ...order }] : [],
  )
