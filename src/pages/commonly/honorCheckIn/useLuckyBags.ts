import { $API } from '@/api'
import { storage, toast, useNextShow } from '@/kit'
import { type ApiReply, isAccepted, type OrderResultReply } from '@/records'
import { insist } from '@/server/once'
import { useLatest } from '@/utils/useLatest'
import { acceptRefusal, forgetBag, isUnopened, unopenedBags } from './luckyBags'

/** The phone may hear that it was paid before the server does: only a later visit takes a refusal for true. */
const refusedBag = 'refusedBag'

/** Gives what opens a lucky bag of the player, if one waits: its prizes show when he sees the page. */
export const useLuckyBags = (showPrizes: (prizes: readonly string[]) => void) => {
  const refusedBefore = storage.get(refusedBag)
  /** What is in it is known, and waits for the player to come back from the result of his payment. */
  let openedBag = ''
  const atNextShow = useNextShow()
  const ask = useLatest()

  /** Whether the player has to hear it. */
  const isNews = (orderId: string, reply: ApiReply) => {
    if (isAccepted(reply) || orderId === refusedBefore) return true
    if (!acceptRefusal(orderId)) storage.set(refusedBag, orderId)
    return false
  }

  const show = (orderId: string, reply: ApiReply<OrderResultReply>) => {
    openedBag = orderId
    atNextShow(() => {
      if (!isUnopened(orderId)) return
      forgetBag(orderId)
      if (isAccepted(reply)) showPrizes(reply.extra ?? [])
      else toast(reply.error.usermsg)
    })
  }

  return async () => {
    const isWanted = ask()
    // One waits for him already.
    if (isUnopened(openedBag)) return
    for (const orderId of unopenedBags()) {
      const asked = () => $API.activity.getActivityresult({ orderId })
      const reply = await insist(asked, { tries: 20, isWanted }).catch(() => undefined)
      if (isUnopened(openedBag)) return
      if (reply && isUnopened(orderId) && isNews(orderId, reply)) return show(orderId, reply)
    }
  }
}
