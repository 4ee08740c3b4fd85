import { report } from '@/api'
import { inquireMoney } from '@/account/inquire'
import { noteBalanceChange } from '@/account/profile'
import { mayPay } from '@/account/teenMode'
import { systemInfo, toast } from '@/kit'
import type { RechargeItem } from '@/records'
import { buyFromApple, submitOpenPurchases } from './apple'
import { buyByWallet, type WalletChannel } from './channel'

interface Options {
  /** Names of the usage events that are reported when the purchase starts and when it is paid. */
  readonly started?: string
  readonly paid?: string
  /** Whether `started` is reported even if teen mode forbids the payment. */
  readonly countsRefused?: boolean
  /**
   * Called with the order's id before the player pays. The result of the payment may never arrive,
   * and a failure doesn't prove that the player hasn't paid.
   */
  readonly ordered?: (order: string) => unknown
  /** Called with the order's id when it is paid, perhaps long after `buyWithMoney` has settled. */
  readonly bought?: (order: string) => unknown
  /** Payment channel, except on iOS. By default, the player is asked to choose. */
  readonly channel?: WalletChannel
}

/** Whether `buyWithMoney` is running: then it refuses more taps, so that nobody pays twice. */
let isBuying = false

/** Sells an item for real money. May settle before the result of the payment is known. */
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
    // Reload the balance even without a result: the player may have paid.
    noteBalanceChange()
    void inquireMoney()
  }
}

/** Sends the receipts of earlier paid purchases, unless `buyWithMoney` is running and does that. */
export const resumePurchases = async () => {
  if (!isBuying) await submitOpenPurchases()
}
