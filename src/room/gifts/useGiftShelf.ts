import { onScopeDispose, shallowRef } from 'vue'
import { $API } from '@/api'
import { on } from '@/kit'
import { ApiErrno, type GiftCatalogItem, type UserAsset } from '@/records'
import { useDialogue } from '@/store'
import { ownProfile } from '@/account/profile'

type Balance = Partial<Pick<UserAsset, 'coinNum' | 'goldCoinNum'>>

/** The gifts on sale, those in the own bag, and the diamonds to pay with. */
export const useGiftShelf = () => {
  const dialogue = useDialogue()
  const bagList = shallowRef<readonly GiftCatalogItem[]>([])
  const balance = shallowRef<Balance>(ownProfile()?.userAsset ?? {})

  onScopeDispose(on<Balance>('inquireMoney', (asset) => (balance.value = asset)))

  return {
    bagList,
    balance,
    /** Brings the balance as well. */
    async refreshCatalogue() {
      const ask = $API.game.getGiftList({ page: 1, pageNum: 20 })
      const reply = await ask.catch(() => undefined)
      if (reply?.error.errno !== ApiErrno.ok) return
      if (reply.giftList) dialogue.UPDATE_GIFT(reply.giftList)
      if (reply.user) balance.value = reply.user.userAsset
    },
    async refreshBag() {
      const reply = await $API.game.userGiftBag().catch(() => undefined)
      if (reply?.error.errno === ApiErrno.ok) bagList.value = reply.giftList ?? []
    },
  }
}
