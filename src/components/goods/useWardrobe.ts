import { computed, type Ref, watch } from 'vue'
import { $API } from '@/api'
import { diamonds } from '@/account/means'
import { pay } from '@/account/paying'
import { loadProfile, ownProfile } from '@/account/profile'
import { handlePurchase } from '@/payment/purchase'
import { toast, useIsOnTop } from '@/kit'
import { type GoodsRecord, isAccepted } from '@/records'
import { toastNoReply } from '@/server/request'
import { useBusy } from '@/utils/useBusy'
import { useLatest } from '@/utils/useLatest'
import { type BuyOption, isProp } from './options'

interface Options {
  /** Usage event that is reported when the recharge page opens because the balance is too low. */
  readonly rechargeEvent: string
  /** Reloads the items of the page. */
  readonly reload: () => Promise<unknown>
  /** Whether the sheet with the prices is open. */
  readonly sheet: Ref<boolean>
  /**
   * Called after the player has bought an item that can be put on, if the page is still on top. If
   * the promise rejects, a toast says that no reply has arrived.
   */
  readonly onBought: (good: GoodsRecord) => Promise<unknown>
}

/** Lets the player buy items, put them on and take them off. */
export const useWardrobe = ({ rechargeEvent, reload, sheet, onBought }: Options) => {
  const profile = computed(ownProfile)
  /** Reloads the balance and the items. Both are requested, even if one of the requests fails. */
  const refresh = () => Promise.all([loadProfile(), reload()])
  const tryRefresh = () => refresh().catch(() => {})

  const markLatest = useLatest()
  watch(sheet, markLatest, { flush: 'sync' })
  /**
   * Returns a function that closes the sheet. It does nothing if the player has closed the sheet in
   * the meantime: a late reply must not close a sheet that the player has reopened.
   */
  const sheetCloser = () => {
    const isSame = markLatest()
    return () => {
      if (isSame()) sheet.value = false
    }
  }

  const isOnTop = useIsOnTop()
  const { busy, run: buy } = useBusy(async (good: GoodsRecord, option: BuyOption) => {
    const close = sheetCloser()
    const { time_type, goods_count, price } = option
    const { goods_id } = good
    const reply = await pay({
      what: `goods ${[goods_id, time_type, goods_count].join()}`,
      means: diamonds(price),
      send: (requestId) => $API.goods.buyGoods({ goods_id, time_type, goods_count, requestId }),
      whereToCheck: '余额和背包',
      onLateSuccess() {
        close()
        toast(`${good.name}购买成功`)
      },
    })
    void tryRefresh()
    if (!reply) return
    const isPaid = handlePurchase(reply, {
      isHere: isOnTop,
      retry: () => buy(good, option),
      event: rechargeEvent,
      asksFirst: close,
      fallback() {
        toast(reply.error.errmsg || '购买失败')
        setTimeout(close, 1200)
      },
    })
    if (!isPaid) return
    close()
    if (isProp(good)) toast('购买成功，可在游戏中使用')
    else if (isOnTop()) onBought(good).catch(toastNoReply)
    else toast('购买成功')
  })

  return {
    profile,
    busy,
    buy,
    refresh,
    /** Puts an item on or takes it off. `done` is the message after a success; "" = no message. */
    async wear({ goods_id }: GoodsRecord, on: boolean, done: string) {
      const request = $API.goods.useGoods({ goods_id, type: on ? 1 : 2 })
      // The server may have changed the item although the reply was lost, so reload.
      const reply = await request.catch((failure: unknown) => {
        void tryRefresh()
        throw failure
      })
      if (!isAccepted(reply)) return toast(reply.error.errmsg || '装扮失败')
      if (done) toast(done)
      await tryRefresh()
    },
  }
}
