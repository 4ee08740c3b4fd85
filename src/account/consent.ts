import { storage } from '@/kit'
import { ApiErrno, type ApiReply, isAccepted, type MixedPaymentOffer } from '@/records'
import { newRequestId } from '@/server/request'
import { loadMoney } from './inquire'
import { goldRate, ownMoney } from './profile'

/** The server would take gold diamonds for the missing ones. */
interface Offer {
  reply: ApiReply
  /** In blue diamonds; without end until it is known. */
  price: number
  isAgreed: boolean
}

/** What the player wants to buy, as far as it is open. */
interface Wish {
  offer?: Offer
  /** Of a try without an answer: the next one hears what came of it. */
  requestId?: string
  /** Under way: the second of two quick taps waits for what it brings. */
  lastTry?: Promise<unknown>
}

const wishes = new Map<string, Wish>()
const wishFor = (what: string): Wish => {
  const key = `${storage.get('uid')} ${what}`
  const wish = wishes.get(key) ?? {}
  wishes.set(key, wish)
  return wish
}
/** Whose refusals these are. */
const refused = new WeakMap<ApiReply, Wish>()

const blue = () => Number(ownMoney().coinNum ?? 0)
const termsOf = ({ error }: ApiReply): Partial<MixedPaymentOffer> => error.data ?? {}

const keepOffer = (reply: ApiReply): Offer => {
  const offer = { reply, price: Infinity, isAgreed: false }
  const keepPrice = () => (offer.price = blue() + Number(termsOf(reply).surplusNormalCoin))
  loadMoney().then(keepPrice, () => {})
  return offer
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

/** The refusal with which a purchase would come back at once. */
export const openRefusal = (what: string) => refusalOf(wishFor(what))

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
): Promise<Reply> => {
  const wish = wishFor(what)
  const ask = async () => {
    const reply = await send((wish.requestId ??= newRequestId()))
    wish.requestId = undefined
    wish.offer = reply.error.errno === ApiErrno.mixedPayment ? keepOffer(reply) : undefined
    refused.set(reply, wish)
    return reply
  }
  const attempt = async () => {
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
export const agreeTo = (refusal: ApiReply) => {
  const offer = refused.get(refusal)?.offer
  if (!offer) return
  offer.reply = refusal
  offer.isAgreed = true
}

/** He has it, though no answer said so: the same again is another purchase. */
export const closePurchase = (what: string) => {
  const wish = wishFor(what)
  wish.offer = undefined
  wish.requestId = undefined
}
