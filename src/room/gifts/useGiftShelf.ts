/*
 * Loads the catalogue into the dialogue store and the bag into a list of each caller's own. A
 * failed or refused request leaves the earlier data in place. The balance isn't stored here: it is
 * computed from the account's money, which a catalogue reply may update.
 */
import { computed, shallowRef } from 'vue'
import { $API } from '@/api'
import { type GiftCatalogItem, isAccepted } from '@/records'
import { useDialogue } from '@/store'
import { ownMoney, trackBalanceRequest } from '@/account/profile'
import { useLatest } from '@/utils/useLatest'

/** Gifts in the shop, gifts in the player's bag, and the player's balance. */
export const useGiftShelf = () => {
  const dialogue = useDialogue()
  const bagList = shallowRef<readonly GiftCatalogItem[]>([])
  const markLatest = useLatest()

  return {
    bagList,
    balance: computed(ownMoney),
    /** Loads the shop's gifts and the balance. */
    async refreshCatalogue() {
      // Called before the request, so that `keepMoney` belongs to the moment of asking.
      const keepMoney = trackBalanceRequest()
      const ask = $API.game.getGiftList({ page: 1, pageNum: 20 })
      const reply = await ask.catch(() => undefined)
      if (!isAccepted(reply)) return
      if (reply.giftList) dialogue.UPDATE_GIFT(reply.giftList)
      if (reply.user) keepMoney(reply.user.userAsset)
    },
    async refreshBag() {
      const isWanted = markLatest()
      const reply = await $API.game.userGiftBag().catch(() => undefined)
      // An older reply that comes last is ignored. An accepted reply without a list empties the
      // bag.
      if (isWanted() && isAccepted(reply)) bagList.value = reply.giftList ?? []
    },
  }
}
