import { ownProfile } from '@/account/profile'
import { storage } from '@/kit'

/** Ordered from Apple, and not yet known to be credited. */
interface AppleOrder {
  /** The public number: the key of an account changes with each sign-in, and is a secret. */
  readonly buyer: string
  readonly productId: string
  /** Was handed in, and no answer told that it was credited or why not. */
  readonly receipt?: string
}
type Orders = Readonly<Record<string, AppleOrder | undefined>>

/** They outlive the app and the session: somebody has paid for them. */
const orders = (): Orders => storage.get('appleOrders') || {}
const keep = (id: string, order?: AppleOrder) =>
  storage.set('appleOrders', { ...orders(), [id]: order })

const player = () => `${ownProfile()?.userBase.tolvaneId}`

export const noteOrder = (id: string, productId: string) => keep(id, { buyer: player(), productId })
export const forgetOrder = (id: string) => keep(id)

export const unansweredReceipt = (id: string) => orders()[id]?.receipt
/** Without a receipt its answer has come. */
export const noteReceipt = (id: string, receipt?: string) => {
  const order = orders()[id]
  if (order) keep(id, { ...order, receipt })
}

/** Those of the player who is signed in. */
export const ownOrders = () =>
  Object.entries(orders()).flatMap(([id, order]) =>
    order?.buyer === player() ? [{ id, ...order }] : [],
  )
