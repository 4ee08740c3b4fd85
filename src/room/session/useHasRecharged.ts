import { ref } from 'vue'
import { $API } from '@/api'
import { isAccepted, isSet } from '@/records'
import { trackBalanceRequest } from '@/account/profile'
import { useDelay } from '@/utils/timers'

const retryDelay = 2000

/**
 * Loads the balance, and whether the player has ever paid: team-vote rooms show the lucky wheel
 * only to players who have paid.
 */
export const useHasRecharged = () => {
  const haveRecharge = ref(false)
  const retry = useDelay()

  /** Loads the balance and `haveRecharge`. Repeats the request until a reply arrives. */
  const refreshWallet = async (): Promise<void> => {
    const keepMoney = trackBalanceRequest()
    const reply = await $API.user.getCoinNum().catch(() => undefined)
    if (!reply) return retry.start(retryDelay, () => void refreshWallet())
    const accepted = isAccepted(reply)
    haveRecharge.value = accepted && isSet(reply.haveRecharge)
    if (accepted) keepMoney(reply)
  }
  return { haveRecharge, refreshWallet }
}
