import { computed, type Ref, watch } from 'vue'
import { $API } from '@/api'
import { loadProfile, ownProfile } from '@/account/profile'
import { handlePurchase } from '@/components/money/purchase'
import { toast, useIsOnTop } from '@/kit'
import { type GoodsRecord, isAccepted } from '@/records'
import { usePaying } from '@/account/usePaying'
import { useLatest } from '@/utils/useLatest'
import { type BuyOption, isProp } from './options'

interface Options {
  /** The way to the recharge page in usage events. */
  readonly tooPoor: string
  /** Fetches the lists anew; rejects without an answer. */
  readonly reload: () => Promise<unknown>
  /** Whether the sheet with the prices is open. */
  readonly sheet: Ref<boolean>
  /** A good that can be put on was bought. */
  readonly bought: (good: GoodsRecord) => unknown
}

/** Buys goods and puts them on. */
export const useWardrobe = ({ tooPoor, reload, sheet, bought }: Options) => {
  const profile = computed(ownProfile)
  const refresh = async () => {
    await loadProfile()
    await reload()
  }

  const ask = useLatest()
  watch(sheet, ask, { flush: 'sync' })
  /** Closes the sheet that is open now, not one that is opened later. */
  const closing = () => {
    const isSame = ask()
    return () => {
      if (isSame()) sheet.value = false
    }
  }
  let close = closing()

  const isOnTop = useIsOnTop()
  const succeed = (good: GoodsRecord) => {
    close()
    if (isProp(good)) toast('购买成功，可在游戏中使用')
    else if (isOnTop()) bought(good)
    else toast('购买成功')
  }

  const order = async (good: GoodsRecord, option: BuyOption) => {
    close = closing()
    const { time_type, goods_count } = option
    const { goods_id } = good
    const reply = await $API.goods.buyGoods({ goods_id, time_type, goods_count })
    // Whoever has left is told, but led nowhere.
    if (!isAccepted(reply) && !isOnTop()) return toast(reply.error.errmsg || '购买失败')
    const isPaid = handlePurchase(reply, {
      retry: () => buy(good, option),
      event: tooPoor,
      asksFirst: { close },
      fallback() {
        toast(reply.error.errmsg || '购买失败')
        setTimeout(close, 1200)
      },
    })
    if (!isPaid) return
    void refresh().catch(() => {})
    succeed(good)
  }
  const { busy, run: buy } = usePaying(order, refresh, succeed)

  return {
    profile,
    busy,
    buy,
    refresh,
    /** Puts a good on or takes it off; the player is told, unless `done` is empty. */
    async wear({ goods_id }: GoodsRecord, on: boolean, done: string) {
      const reply = await $API.goods.useGoods({ goods_id, type: on ? 1 : 2 })
      if (!isAccepted(reply)) return toast(reply.error.errmsg || '装扮失败')
      if (done) toast(done)
      await refresh()
    },
  }
}
