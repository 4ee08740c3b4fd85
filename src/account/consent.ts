import { storage } from '@/kit'
import { ApiErrno, type ApiReply, isAccepted, type MixedPaymentOffer } from '@/records'
import { doesOnce } from '@/server/repeats'
import { newRequestId } from '@/server/request'
import type { GoldOffer } from '@/store/stored'
import { loadMoney } from './inquire'
import { goldRate, ownMoney, ownProfile } from './profile'

/** The server would take gold diamonds for the missing ones. */
interface Offer {
  reply: ApiReply
  /** In blue diamonds; without end while nobody knows it. */
  price: number
  isAgreed: boolean
}

/** What the player wants to buy, as far as it is open. */
interface Wish {
  readonly what: string
  offer?: Offer
  /** Of a try without an answer: the next one hears what came of it. */
  requestId?: string
  /** Under way: the second of two quick taps waits for what it brings. */
  lastTry?: Promise<unknown>
}

const wishes = new Map<string, Wish>()
const wishFor = (what: string): Wish => {
  const key = `${storage.get('uid')} ${what}`
  const wish = wishes.get(key) ?? { what }
  wishes.set(key, wish)
  return wish
}
/** Whose refusals these are. */
const refused = new WeakMap<ApiReply, Wish>()

const blue = () => Number(ownMoney().coinNum ?? 0)
const termsOf = ({ error }: ApiReply): Partial<MixedPaymentOffer> => error.data ?? {}

/** The phone keeps the newest ones. */
const mostKept = 20
const keptOffers = () => storage.get('goldOffers') || {}
/** The account key changes with each sign-in, and is a secret. */
const nameOf = (what: string) => `${ownProfile()?.userBase.tolvaneId} ${what}`
const keep = (what: string, offer?: GoldOffer) => {
  const name = nameOf(what)
  const offers = Object.entries(keptOffers()).filter(([other]) => other !== name)
  if (offer) offers.push([name, offer])
  storage.set('goldOffers', Object.fromEntries(offers.slice(-mostKept)))
}

const keepOffer = (wish: Wish, reply: ApiReply, shown?: number) => {
  const price = () => blue() + Number(termsOf(reply).surplusNormalCoin)
  // The balance is old until the new one comes, which may be lost: too low a price would count as consent.
  const offer = { reply, price: Math.max(price(), shown ?? Infinity), isAgreed: false }
  wish.offer = offer
  const write = () => keep(wish.what, { reply: { error: reply.error }, price: offer.price, shown })
  write()
  loadMoney().then(
    () => {
      offer.price = price()
      if (wish.offer === offer) write()
    },
    () => {},
  )
}

/** Its answer may be an offer, and he may reload the page before he hears it. */
const expectOffer = ({ what, offer }: Wish, shown = 0) => {
  const all = blue() + goldRate * Number(ownMoney().goldCoinNum ?? 0)
  if (!offer && blue() < shown && shown <= all) keep(what, { price: shown, shown })
}
const unheard: ApiReply = { error: { errno: ApiErrno.mixedPayment, errmsg: '', usermsg: '' } }

const endOffer = (wish: Wish) => {
  wish.offer = undefined
  keep(wish.what)
}

/** Takes up an offer from before a reload or sign-in, or from another tab: the server still knows it. */
const recall = (wish: Wish, shown?: number) => {
  const kept = wish.offer ? undefined : keptOffers()[nameOf(wish.what)]
  // On this page the same request is sent again, and hears its answer where it is done only once.
  if (!kept || (!kept.reply && wish.requestId && doesOnce('api'))) return false
  // The price may have changed since, and he has read the new one.
  const price = shown && shown !== kept.shown ? shown : (kept.price ?? Infinity)
  wish.offer = { reply: kept.reply ?? unheard, price, isAgreed: false }
  return true
}

/** What the server would say now: the player may have spent something since. */
const sayAgain = ({ reply, price }: Offer): ApiReply => {
  const missing = price - blue()
  if (!Number.isFinite(missing) || missing === Number(termsOf(reply).surplusNormalCoin))
    return { ...reply }
  const data = {
    surplusNormalCoin: missing,
    needTransGoldCoinNums: Math.ceil(missing / goldRate),
  }
  return { ...reply, error: { ...reply.error, data } }
}

const refusalOf = (wish: Wish) => {
  const { offer } = wish
  if (!offer || offer.isAgreed || blue() >= offer.price) return
  const reply = sayAgain(offer)
  refused.set(reply, wish)
  return reply
}

/** The refusal with which a purchase would come back at once. `shown` is its price as he has read it. */
export const pendingRefusal = async (what: string, shown?: number) => {
  const wish = wishFor(what)
  // Since then he may have got more diamonds.
  if (recall(wish, shown)) await loadMoney().catch(() => {})
  return refusalOf(wish)
}

/** No answer has told what came of the last try: the next one may only hear of it. */
export const isUnanswered = (what: string) => !!wishFor(what).requestId

const isNoMore = (reply: ApiReply, agreed: ApiReply) =>
  Number(termsOf(reply).needTransGoldCoinNums) <= Number(termsOf(agreed).needTransGoldCoinNums)

/**
 * Every purchase for diamonds goes out here. A server takes the repeat of one that it refused with an
 * offer of gold diamonds for consent: so none is repeated before the player has agreed or has enough
 * diamonds, and whoever taps meanwhile gets the same refusal again. `what` names all that the request
 * says; `send` hands the id on with it.
 */
export const sendPurchase = <Reply extends ApiReply>(
  what: string,
  send: (requestId: string) => Promise<Reply>,
  shown?: number,
): Promise<Reply> => {
  const wish = wishFor(what)
  const uId = storage.get('uid')
  const ask = async () => {
    expectOffer(wish, shown)
    const reply = await send((wish.requestId ??= newRequestId()))
    wish.requestId = undefined
    if (reply.error.errno === ApiErrno.mixedPayment) keepOffer(wish, reply, shown)
    else endOffer(wish)
    refused.set(reply, wish)
    return reply
  }
  const attempt = async () => {
    // While this purchase waited for an earlier one, its player may have signed out.
    if (storage.get('uid') !== uId) throw new Error('the account has changed')
    recall(wish, shown)
    const refusal = refusalOf(wish)
    if (refusal) return refusal as Reply
    const agreed = wish.offer?.isAgreed && wish.offer
    if (agreed) agreed.isAgreed = false
    const isRepeated = !!wish.requestId
    const reply = await ask()
    if (isAccepted(reply)) return reply
    // It has forgotten what it had offered, and the player has agreed to just that.
    if (wish.offer) return agreed && isNoMore(reply, agreed.reply) ? ask() : reply
    // What kept the first try from succeeding may be over.
    return isRepeated ? ask() : reply
  }
  const answer = wish.lastTry ? wish.lastTry.then(attempt) : attempt()
  const end = () => {
    if (wish.lastTry === tried) wish.lastTry = undefined
  }
  const tried = answer.then(end, end)
  wish.lastTry = tried
  return answer
}

/** The player agrees to what a refusal offers: the purchase may go out again, once. */
export const acceptOffer = (refusal: ApiReply) => {
  const offer = refused.get(refusal)?.offer
  if (!offer) return
  offer.reply = refusal
  offer.isAgreed = true
}

/** He has it, though no answer said so: the same again is another purchase. */
export const closePurchase = (what: string) => {
  const wish = wishFor(what)
  endOffer(wish)
  wish.requestId = undefined
}
