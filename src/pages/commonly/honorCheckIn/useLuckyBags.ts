import { $API } from '@/api'
import { toast, useWhenShown } from '@/kit'
import { isAccepted } from '@/records'
import { retry } from '@/server/once'
import { useLatest } from '@/utils/useLatest'
import { bagOf, forgetBag, noteBag, unopenedBags } from './luckyBags'

/** Time after which an unpaid lucky bag counts as never paid, in ms. */
const paymentTimeout = 24 * 3600_000

/** Opens the player's lucky bags, one at a time. Shows their prizes when the page is visible. */
export const useLuckyBags = (showPrizes: (prizes: readonly string[]) => void) => {
  /**
   * Paid orders whose bags the server refused to open on an earlier visit. Only a second refusal,
   * on a later visit, is final: the server may learn of a payment later than the phone.
   */
  const refusedBefore = unopenedBags().filter((orderId) => bagOf(orderId)?.isRefused)
  /** Order id of the last opened bag, which stays stored until the player confirms the prizes. */
  let openedBag = ''
  const whenShown = useWhenShown()
  const markLatest = useLatest()

  const openBag = async () => {
    const isWanted = markLatest()
    // Open no other bag until the player has confirmed the prizes of the last one.
    if (bagOf(openedBag)) return
    for (const orderId of unopenedBags()) {
      const asked = () => $API.activity.getActivityresult({ orderId })
      const reply = await retry(asked, { tries: 20, isWanted }).catch(() => undefined)
      if (!isWanted()) return
      const bag = bagOf(orderId)
      if (!reply || !bag) continue
      // If the bag may be unpaid (no `isPaid`), only prizes in the reply prove that it has opened.
      const hasOpened = isAccepted(reply) && (bag.isPaid || reply.extra?.length)
      if (!hasOpened && !refusedBefore.includes(orderId)) {
        if (bag.isPaid) noteBag(orderId, { isRefused: true })
        else if (Math.abs(Date.now() - bag.notedAt) > paymentTimeout) forgetBag(orderId)
        continue
      }
      openedBag = orderId
      return whenShown(() => {
        if (!bagOf(orderId)) return
        // Keep the bag stored until the player confirms the prizes: another page may cover them.
        if (isAccepted(reply)) return showPrizes(reply.extra ?? [])
        forgetBag(orderId)
        toast(reply.error.usermsg)
      })
    }
  }

  return {
    openBag,
    /** Call when the player has confirmed the prizes. Opens the next bag. */
    closeBag() {
      forgetBag(openedBag)
      return openBag()
    },
  }
}
