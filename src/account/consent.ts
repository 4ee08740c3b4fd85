import { storage } from '@/kit'
import { ApiErrno, type ApiReply, isAccepted, type MixedPaymentOffer } from '@/records'
import { recognisesRepeats } from '@/server/repeats'
import { newRequestId } from '@/server/request'
import type { GoldOffer } from '@/store/stored'
import { loadMoney } from './inquire'
import { goldRate, ownMoney, ownProfile } from './profile'

/** The server's offer to take gold diamonds for the blue ones that are missing. */
interface GoldDiamondOffer {
  reply: ApiReply
  /** Price in blue diamonds; Infinity if unknown. */
  price: number
  isAgreed: boolean
}

/** State of a purchase with diamonds, shared by all tries to make it. */
interface PendingPurchase {
  readonly what: string
  offer?: GoldDiamondOffer
  /** Id of the last request until its reply arrives. A retry uses it to get the same result. */
  requestId?: string
  /** Settles when the last try has ended. The next try waits for it. */
  lastTry?: Promise<unknown>
}

const purchases = new Map<string, PendingPurchase>()
const purchaseFor = (what: string): PendingPurchase => {
  const key = `${storage.get('uid')} ${what}`
  const purchase = purchases.get(key) ?? { what }
  purchases.set(key, purchase)
  return purchase
}
/** Purchase to which each reply belongs: `acceptGoldOffer` gets only the reply. */
const purchaseByReply = new WeakMap<ApiReply, PendingPurchase>()

const blueDiamonds = () => Number(ownMoney().coinNum ?? 0)
const offerIn = ({ error }: ApiReply): Partial<MixedPaymentOffer> => error.data ?? {}

const maxStoredOffers = 20
const storedOffers = () => storage.get('goldOffers') || {}
/**
 * Returns the name of a stored offer. It contains the player's public id, because the account key
 * is secret and changes with each sign-in.
 */
const offerKey = (what: string) => `${ownProfile()?.userBase.tolvaneId} ${what}`
const storeOffer = (what: string, offer?: GoldOffer) => {
  const name = offerKey(what)
  const offers = Object.entries(storedOffers()).filter(([other]) => other !== name)
  if (offer) offers.push([name, offer])
  storage.set('goldOffers', Object.fromEntries(offers.slice(-maxStoredOffers)))
}

const rememberOffer = (purchase: PendingPurchase, reply: ApiReply, shownPrice?: number) => {
  const price = () => blueDiamonds() + Number(offerIn(reply).surplusNormalCoin)
  // Use the higher price, because the known balance may be out of date. If the price were too low,
  // the app would send the purchase again, and the server would treat that as the player's consent.
  const offer = { reply, price: Math.max(price(), shownPrice ?? Infinity), isAgreed: false }
  purchase.offer = offer
  const write = () =>
    storeOffer(purchase.what, {
      reply: { error: reply.error },
      price: offer.price,
      shown: shownPrice,
    })
  write()
  loadMoney().then(
    () => {
      offer.price = price()
      if (purchase.offer === offer) write()
    },
    () => {},
  )
}

/**
 * Call before sending a purchase. Stores the offer that the server will probably make, because the
 * player may reload the page before the reply arrives. The server normally offers to take gold
 * diamonds if the blue diamonds aren't enough, but blue and gold diamonds together are.
 */
const storeLikelyOffer = ({ what, offer }: PendingPurchase, shownPrice = 0) => {
  const all = blueDiamonds() + goldRate * Number(ownMoney().goldCoinNum ?? 0)
  if (!offer && blueDiamonds() < shownPrice && shownPrice <= all)
    storeOffer(what, { price: shownPrice, shown: shownPrice })
}
const assumedOffer: ApiReply = { error: { errno: ApiErrno.mixedPayment, errmsg: '', usermsg: '' } }

const forgetOffer = (purchase: PendingPurchase) => {
  purchase.offer = undefined
  storeOffer(purchase.what)
}

/**
 * Restores the server's offer to take gold diamonds if the offer is from before a reload or
 * sign-in, or from another tab. Otherwise the next request could accept it without asking the
 * player. Returns whether an offer was restored.
 */
const restoreOffer = (purchase: PendingPurchase, shownPrice?: number) => {
  const stored = purchase.offer ? undefined : storedOffers()[offerKey(purchase.what)]
  // Ignore an offer that is only expected (no `reply` yet) if a retry can still get the real reply.
  if (!stored || (!stored.reply && purchase.requestId && recognisesRepeats('api'))) return false
  // Prefer the price that the player has read now: it may have changed since the offer.
  const price = shownPrice && shownPrice !== stored.shown ? shownPrice : (stored.price ?? Infinity)
  purchase.offer = { reply: stored.reply ?? assumedOffer, price, isAgreed: false }
  return true
}

/** Returns the refusal with the diamonds that are missing now: the balance may have changed. */
const updatedRefusal = ({ reply, price }: GoldDiamondOffer): ApiReply => {
  const missing = price - blueDiamonds()
  if (!Number.isFinite(missing) || missing === Number(offerIn(reply).surplusNormalCoin))
    return { ...reply }
  const data = {
    surplusNormalCoin: missing,
    needTransGoldCoinNums: Math.ceil(missing / goldRate),
  }
  return { ...reply, error: { ...reply.error, data } }
}

const refusalOf = (purchase: PendingPurchase) => {
  const { offer } = purchase
  if (!offer || offer.isAgreed || blueDiamonds() >= offer.price) return
  const reply = updatedRefusal(offer)
  purchaseByReply.set(reply, purchase)
  return reply
}

/**
 * Resolves with the refusal that this purchase would get now; undefined if it can be sent.
 * `shownPrice` is the price that the player has read.
 */
export const expectedRefusal = async (what: string, shownPrice?: number) => {
  const purchase = purchaseFor(what)
  // The player may have received diamonds since the offer was stored.
  if (restoreOffer(purchase, shownPrice)) await loadMoney().catch(() => {})
  return refusalOf(purchase)
}

/**
 * Whether the last request for a purchase got no reply. The reply to a retry may then be the result
 * of that lost request.
 */
export const hasLostReply = (what: string) => !!purchaseFor(what).requestId

const needsNoMoreGold = (reply: ApiReply, agreed: ApiReply) =>
  Number(offerIn(reply).needTransGoldCoinNums) <= Number(offerIn(agreed).needTransGoldCoinNums)

/**
 * Sends a purchase; everything that costs diamonds must use this function. After an offer to take
 * gold diamonds, the server treats the next request as the player's consent. So further tries send
 * no request and get the same refusal, until the player agrees or has enough blue diamonds. `what`
 * must name everything that the request contains; `send` must send the `requestId`.
 */
export const sendPurchase = <Reply extends ApiReply>(
  what: string,
  send: (requestId: string) => Promise<Reply>,
  shownPrice?: number,
): Promise<Reply> => {
  const purchase = purchaseFor(what)
  const uId = storage.get('uid')
  const request = async () => {
    storeLikelyOffer(purchase, shownPrice)
    const reply = await send((purchase.requestId ??= newRequestId()))
    purchase.requestId = undefined
    if (reply.error.errno === ApiErrno.mixedPayment) rememberOffer(purchase, reply, shownPrice)
    else forgetOffer(purchase)
    purchaseByReply.set(reply, purchase)
    return reply
  }
  const attempt = async () => {
    // While this purchase waited for an earlier one, the player may have signed out.
    if (storage.get('uid') !== uId) throw new Error('the account has changed')
    restoreOffer(purchase, shownPrice)
    const refusal = refusalOf(purchase)
    if (refusal) return refusal as Reply
    const agreed = purchase.offer?.isAgreed && purchase.offer
    if (agreed) agreed.isAgreed = false
    const isRepeated = !!purchase.requestId
    const reply = await request()
    if (isAccepted(reply)) return reply
    // The server has made a new offer. If the player has agreed to pay that much, repeat the
    // request.
    if (purchase.offer) return agreed && needsNoMoreGold(reply, agreed.reply) ? request() : reply
    // A retry may get the old refusal of the earlier try: send a new request, with a new id.
    return isRepeated ? request() : reply
  }
  const result = purchase.lastTry ? purchase.lastTry.then(attempt) : attempt()
  const end = () => {
    if (purchase.lastTry === settled) purchase.lastTry = undefined
  }
  const settled = result.then(end, end)
  purchase.lastTry = settled
  return result
}

/**
 * Call when the player agrees to pay with gold diamonds: then `sendPurchase` sends the purchase
 * again instead of returning the refusal.
 */
export const acceptGoldOffer = (refusal: ApiReply) => {
  const offer = purchaseByReply.get(refusal)?.offer
  if (!offer) return
  offer.reply = refusal
  offer.isAgreed = true
}

/** Call when a purchase without a reply turns out to be paid: the next try is a new purchase. */
export const closePurchase = (what: string) => {
  const purchase = purchaseFor(what)
  forgetOffer(purchase)
  purchase.requestId = undefined
}
