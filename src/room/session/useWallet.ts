import { ref } from 'vue'
import { $API } from '@/api'
import { isAccepted, isSet } from '@/records'
import { askMoney } from '@/account/profile'
import { useDelay } from '@/utils/timers'

const retryDelay = 2000

/** The player's balance, and whether he has ever paid: then the lucky wheel is there for him. */
export const useWallet = () => {
  const haveRecharge = ref(false)
  const retry = useDelay()

  /** No answer says nothing of the wallet: the wheel stays as it is until there is one. */
  const refreshWallet = async (): Promise<void> => {
    const keepMoney = askMoney()
    const reply = await $API.user.getCoinNum().catch(() => undefined)
    if (!reply) return retry.start(retryDelay, () => void refreshWallet())
    const accepted = isAccepted(reply)
    haveRecharge.value = accepted && isSet(reply.haveRecharge)
    if (accepted) keepMoney(reply)
  }
  return { haveRecharge, refreshWallet }
}
