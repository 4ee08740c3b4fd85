import { report } from '@/api'
import { inquireMoney } from '@/account/inquire'
import { mayPay } from '@/account/teenMode'
import { systemInfo, toast } from '@/kit'
import type { RechargeItem } from '@/records'
import { buyFromApple, handInOpenPurchases } from './apple'
import { buyByWallet, type WalletChannel } from './channel'

interface Options {
  /** Usage events, sent with the item. */
  readonly started?: string
  readonly paid?: string
  /** Whoever may not pay in teen mode has started, too. */
  readonly countsRefused?: boolean
  /** Pages with buttons of their own name the channel; otherwise the player is asked. */
  readonly channel?: WalletChannel
}

/** One purchase at a time in the whole app: nobody pays twice for two taps. */
let isBuying = false

/**
 * Sells an item for real money. Gives the order once it is paid and credited, and nothing when it
 * came to nothing: the player knows why by then.
 */
export const buyWithMoney = async (
  item: RechargeItem,
  { started, paid, countsRefused, channel }: Options = {},
): Promise<string | undefined> => {
  if (isBuying) return void toast('请勿操作过快')
  const may = mayPay()
  if (started && (may || countsRefused)) report(started, { ...item })
  if (!may) return
  isBuying = true
  try {
    const isApple = systemInfo().platform === 'ios'
    const order = await (isApple ? buyFromApple(item) : buyByWallet(item, channel))
    if (order !== undefined && paid) report(paid, { ...item })
    // Also after silence: nobody knows whether he has paid.
    await inquireMoney()
    return order
  } finally {
    isBuying = false
  }
}

/** Credits what was paid and never credited, unless a purchase is about to do so. */
export const resumePurchases = async () => {
  if (!isBuying) await handInOpenPurchases()
}
