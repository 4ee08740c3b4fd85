import { report } from '@/api'
import { inquireMoney } from '@/account/inquire'
import { noteBalanceChange } from '@/account/profile'
import { mayPay } from '@/account/teenMode'
import { systemInfo, toast } from '@/kit'
import type { RechargeItem } from '@/records'
import { buyFromApple, submitOpenPurchases } from './apple'
import { buyByWallet, type WalletChannel } from './channel'

interface Options {
  /** Usage events, sent with the item. */
  readonly started?: string
  readonly paid?: string
  /** Whoever may not pay in teen mode has started, too. */
  readonly countsRefused?: boolean
  /**
   * The player is about to pay this order. Nobody may ever hear how that ends, and a rejection doesn't
   * prove that he has not paid.
   */
  readonly ordered?: (order: string) => unknown
  /**
   * What follows a payment that is credited. It gets the order, also when the news comes long after the
   * player could go on.
   */
  readonly bought?: (order: string) => unknown
  /** Pages with buttons of their own name the channel; otherwise the player is asked. */
  readonly channel?: WalletChannel
}

/** One purchase at a time in the whole app: nobody pays twice for two taps. */
let isBuying = false

/** Sells an item for real money. Settles when the player can go on: he knows by then what he may know. */
export const buyWithMoney = async (
  item: RechargeItem,
  { started, paid, countsRefused, ordered, bought, channel }: Options = {},
): Promise<void> => {
  if (isBuying) return toast('请勿操作过快')
  const may = mayPay()
  if (started && (may || countsRefused)) report(started, { ...item })
  if (!may) return
  const succeed = async (order: string) => {
    if (paid) report(paid, { ...item })
    noteBalanceChange()
    void inquireMoney()
    await bought?.(order)
  }
  isBuying = true
  try {
    if (systemInfo().platform === 'ios') {
      const order = await buyFromApple(item, ordered)
      if (order !== undefined) await succeed(order)
    } else await buyByWallet(item, succeed, channel, ordered)
  } finally {
    isBuying = false
    // Also after silence: nobody knows whether he has paid.
    noteBalanceChange()
    void inquireMoney()
  }
}

/** Credits what was paid and never credited, unless a purchase is about to do so. */
export const resumePurchases = async () => {
  if (!isBuying) await submitOpenPurchases()
}
