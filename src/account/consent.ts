import { storage } from '@/kit'
import { ApiErrno, type ApiReply, isAccepted, type MixedPaymentOffer } from '@/records'
import { doesOnce } from '@/server/repeats'
import { newRequestId } from '@/server/request'
import type { GoldOffer } from '@/store/stored'
import { loadMoney } from './inquire'
import { goldRate, ownMoney, ownProfile } from './profile'

/** The server would take gold diamonds for the missing ones. */
interface GoldDiamondOffer {
  reply: ApiReply
  /** In blue diamonds; without end while nobody knows it. */
  price: number
  isAgreed: boolean
}

/** What the player wants to buy, as far as it is open. */
interface PendingPurchase {
  readonly what: string
  offer?: GoldDiamondOffer
  /** Of a try without an answer: the next one hears what came of it. */
  requestId?: string
  /** Under way: the second of two quick taps waits for what it brings. */
  lastTry?: Promise<unknown>
}

const purchases = new Map<string, PendingPurchase>()
const purchaseFor = (what: string): PendingPurchase => {
  const key = `${storage.get('uid')} ${what}`
  const purchase = purchases.get(key) ?? { what }
  purchases.set(key, purchase)
  return purchase
}
/** Whose refusals these are. */
const purchaseOf = new WeakMap<ApiReply, PendingPurchase>()

const blueDiamonds = () => Number(ownMoney().coinNum ?? 0)
const offerIn = ({ error }: ApiReply): Partial<MixedPaymentOffer> => error.data ?? {}

/** The phone keeps the newest ones. */
const maxStoredOffers = 20
const storedOffers = () => storage.get('goldOffers') || {}
/** The account key changes with each sign-in, and is a secret. */
const offerKey = (what: string) => `${ownProfile()?.userBase.tolvaneId} ${what}`
const storeOffer = (what: string, offer?: GoldOffer) => {
  const name = offerKey(what)
  const offers = Object.entries(storedOffers()).filter(([other]) => other !== name)
  if (offer) offers.push([name, offer])
  storage.set('goldOffers', Object.fromEntries(offers.slice(-maxStoredOffers)))
}

const rememberOffer = (purchase: PendingPurchase, reply: ApiReply, shownPrice?: number) => {
  const price = () => blueDiamonds() + Number(offerIn(reply).surplusNormalCoin)
  // The balance is old until the new one comes, which may be lost: too low a price would count as consent.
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

/** Its answer may be an offer, and he may reload the page before he hears it. */
const storeExpectedOffer = ({ what, offer }: PendingPurchase, shownPrice = 0) => {
  const all = blueDiamonds() + goldRate * Number(ownMoney().goldCoinNum ?? 0)
  if (!offer && blueDiamonds() < shownPrice && shownPrice <= all)
    storeOffer(what, { price: shownPrice, shown: shownPrice })
}
const lostOffer: ApiReply = { error: { errno: ApiErrno.mixedPayment, errmsg: '', usermsg: '' } }

const forgetOffer = (purchase: PendingPurchase) => {
  purchase.offer = undefined
  storeOffer(purchase.what)
}

/** Takes up an offer from before a reload or sign-in, or from another tab: the server still knows it. */
const restoreOffer = (purchase: PendingPurchase, shownPrice?: number) => {
  const stored = purchase.offer ? undefined : storedOffers()[offerKey(purchase.what)]
  // On this page the same request is sent again, and hears its answer where it is done only once.
  if (!stored || (!stored.reply && purchase.requestId && doesOnce('api'))) return false
  // The price may have changed since, and he has read the new one.
  const price = shownPrice && shownPrice !== stored.shown ? shownPrice : (stored.price ?? Infinity)
  purchase.offer = { reply: stored.reply ?? lostOffer, price, isAgreed: false }
  return true
}

/** What the server would say now: the player may have spent something since. */
const updatedReply = ({ reply, price }: GoldDiamondOffer): ApiReply => {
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
  const reply = updatedReply(offer)
  purchaseOf.set(reply, purchase)
  return reply
}

/** The refusal with which a purchase would come back at once. `shown` is its price as he has read it. */
export const pendingRefusal = async (what: string, shownPrice?: number) => {
  const purchase = purchaseFor(what)
  // Since then he may have got more diamonds.
  if (restoreOffer(purchase, shownPrice)) await loadMoney().catch(() => {})
  return refusalOf(purchase)
}

/** No answer has told what came of the last try: the next one may only hear of it. */
export const hasLostReply = (what: string) => !!purchaseFor(what).requestId

const isNotHigher = (reply: ApiReply, agreed: ApiReply) =>
  Number(offerIn(reply).needTransGoldCoinNums) <= Number(offerIn(agreed).needTransGoldCoinNums)

/**
 * Every purchase for diamonds goes out here. A server takes the repeat of one that it refused with an
 * offer of gold diamonds for consent: so none is repeated before the player has agreed or has enough
 * diamonds, and whoever taps meanwhile gets the same refusal again. `what` names all that the request
 * says; `send` hands the id on with it.
 */
export const sendPurchase = <Reply extends ApiReply>(
  what: string,
  send: (requestId: string) => Promise<Reply>,
  shownPrice?: number,
): Promise<Reply> => {
  const purchase = purchaseFor(what)
  const uId = storage.get('uid')
  const request = async () => {
    storeExpectedOffer(purchase, shownPrice)
    const reply = await send((purchase.requestId ??= newRequestId()))
    purchase.requestId = undefined
    if (reply.error.errno === ApiErrno.mixedPayment) rememberOffer(purchase, reply, shownPrice)
    else forgetOffer(purchase)
    purchaseOf.set(reply, purchase)
    return reply
  }
  const attempt = async () => {
    // While this purchase waited for an earlier one, its player may have signed out.
    if (storage.get('uid') !== uId) throw new Error('the account has changed')
    restoreOffer(purchase, shownPrice)
    const refusal = refusalOf(purchase)
    if (refusal) return refusal as Reply
    const agreed = purchase.offer?.isAgreed && purchase.offer
    if (agreed) agreed.isAgreed = false
    const isRepeated = !!purchase.requestId
    const reply = await request()
    if (isAccepted(reply)) return reply
    // It has forgotten what it had offered, and the player has agreed to just that.
    if (purchase.offer) return agreed && isNotHigher(reply, agreed.reply) ? request() : reply
    // What stored the first try from succeeding may be over.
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

/** The player agrees to what a refusal offers: the purchase may go out again, once. */
export const acceptOffer = (refusal: ApiReply) => {
  const offer = purchaseOf.get(refusal)?.offer
  if (!offer) return
  offer.reply = refusal
  offer.isAgreed = true
}

/** He has it, though no answer said so: the same again is another purchase. */
export const closePurchase = (what: string) => {
  const purchase = purchaseFor(what)
  forgetOffer(purchase)
  purchase.requestId = undefined
}
