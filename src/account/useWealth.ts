import { computed, shallowRef } from 'vue'
import { $API } from '@/api'
import { isAccepted, type WithdrawalInfo } from '@/records'
import { askMoney, ownMoney } from './profile'

/** The own wealth and the identity to which it is paid out. Nothing of it is kept on the phone. */
export const useWealth = () => {
  const wealth = computed(() => Number(ownMoney().wealthNum ?? 0))
  const identity = shallowRef<Partial<WithdrawalInfo>>()
  return {
    wealth,
    identity,
    /** Rejects without an answer. */
    async load() {
      const keepMoney = askMoney()
      const reply = await $API.activity.getItemlist()
      if (!isAccepted(reply)) return
      if (reply.user) keepMoney(reply.user.userAsset)
      identity.value = reply.withdrawalInfo ?? {}
    },
  }
}
