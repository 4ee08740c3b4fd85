import { $API } from '@/api'
import { toast, useWhenShown } from '@/kit'
import { isAccepted } from '@/records'
import { retry } from '@/server/once'
import { useLatest } from '@/utils/useLatest'
import { bagOf, forgetBag, noteBag, unopenedBags } from './luckyBags'

/** What is not paid after so long never will be. ms */
const paymentTimeout = 24 * 3600_000

/** Opens the lucky bags of the player, one at a time: the prizes show when he sees the page. */
export const useLuckyBags = (showPrizes: (prizes: readonly string[]) => void) => {
  /** The phone may hear that it was paid before the server does: only a later visit takes a refusal for true. */
  const refusedBefore = unopenedBags().filter((orderId) => bagOf(orderId)?.isRefused)
  /** What is in it is known, and waits for the player to come back from his payment, or to have read it. */
  let openedBag = ''
  const whenShown = useWhenShown()
  const dropEarlier = useLatest()

  const openBag = async () => {
    const isWanted = dropEarlier()
    // He has yet to read what was in another one.
    if (bagOf(openedBag)) return
    for (const orderId of unopenedBags()) {
      const asked = () => $API.activity.getActivityresult({ orderId })
      const reply = await retry(asked, { tries: 20, isWanted }).catch(() => undefined)
      if (!isWanted()) return
      const bag = bagOf(orderId)
      if (!reply || !bag) continue
      // He may never have paid for what was only ordered.
      const hasOpened = isAccepted(reply) && (bag.isPaid || reply.extra?.length)
      if (!hasOpened && !refusedBefore.includes(orderId)) {
        if (bag.isPaid) noteBag(orderId, { isRefused: true })
        else if (Math.abs(Date.now() - bag.notedAt) > paymentTimeout) forgetBag(orderId)
        continue
      }
      openedBag = orderId
      return whenShown(() => {
        if (!bagOf(orderId)) return
        // They stay noted until he has read them: how his payment ended may cover them at once.
        if (isAccepted(reply)) return showPrizes(reply.extra ?? [])
        forgetBag(orderId)
        toast(reply.error.usermsg)
      })
    }
  }

  return {
    openBag,
    /** The player has read what was in it. */
    closeBag() {
      forgetBag(openedBag)
      return openBag()
    },
  }
}
