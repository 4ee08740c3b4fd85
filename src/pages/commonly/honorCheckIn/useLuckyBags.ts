import { $API } from '@/api'
import { toast, useNextShow } from '@/kit'
import { type ApiReply, isAccepted, type OrderResultReply } from '@/records'
import { insist } from '@/server/once'
import type { LuckyBag } from '@/store/stored'
import { useLatest } from '@/utils/useLatest'
import { bagOf, forgetBag, noteBag, unopenedBags } from './luckyBags'

/** What is not paid after so long never will be. ms */
const patience = 24 * 3600_000

/** Gives what opens a lucky bag of the player, if one waits: its prizes show when he sees the page. */
export const useLuckyBags = (showPrizes: (prizes: readonly string[]) => void) => {
  /** The phone may hear that it was paid before the server does: only a later visit takes a refusal for true. */
  const refusedBefore = unopenedBags().filter((orderId) => bagOf(orderId)?.isRefused)
  /** What is in it is known, and waits for the player to come back from the result of his payment. */
  let openedBag = ''
  const atNextShow = useNextShow()
  const ask = useLatest()

  /** Whether the player has to hear it: he may never have paid for what was only ordered. */
  const isNews = (orderId: string, { isPaid, notedAt }: LuckyBag, reply: ApiReply) => {
    if (isAccepted(reply) || refusedBefore.includes(orderId)) return true
    if (isPaid) noteBag(orderId, { isRefused: true })
    else if (Math.abs(Date.now() - notedAt) > patience) forgetBag(orderId)
    return false
  }

  const show = (orderId: string, reply: ApiReply<OrderResultReply>) => {
    openedBag = orderId
    atNextShow(() => {
      if (!bagOf(orderId)) return
      forgetBag(orderId)
      if (isAccepted(reply)) showPrizes(reply.extra ?? [])
      else toast(reply.error.usermsg)
    })
  }

  return async () => {
    const isWanted = ask()
    // One waits for him already.
    if (bagOf(openedBag)) return
    for (const orderId of unopenedBags()) {
      const asked = () => $API.activity.getActivityresult({ orderId })
      const reply = await insist(asked, { tries: 20, isWanted }).catch(() => undefined)
      if (!isWanted()) return
      const bag = bagOf(orderId)
      if (reply && bag && isNews(orderId, bag, reply)) return show(orderId, reply)
    }
  }
}
