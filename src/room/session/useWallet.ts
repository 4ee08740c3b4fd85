import { ref } from 'vue'
import { $API } from '@/api'
import { isAccepted, isSet } from '@/records'
import { trackBalanceRequest } from '@/account/profile'
import { useDelay } from '@/utils/timers'

const retryDelay = 2000

/**
 * Loads the balance, and whether the player has ever paid: only then, team-vote rooms show the
 * lucky wheel.
 */
export const useWallet = () => {
  const haveRecharge = ref(false)
  const retry = useDelay()

  /** Without a reply, `haveRecharge` keeps its value, and the request is repeated. */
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
