import { computed, shallowRef } from 'vue'
import { $API } from '@/api'
import { isAccepted, type WithdrawalInfo } from '@/records'
import { ownMoney, trackBalanceRequest } from './profile'

/** The player's wealth, and the personal data for paying it out, which the phone must not store. */
export const useWealth = () => {
  const wealth = computed(() => Number(ownMoney().wealthNum ?? 0))
  const identity = shallowRef<Partial<WithdrawalInfo>>()
  return {
    wealth,
    identity,
    /** Loads the wealth and the personal data. Rejects if no reply arrives. */
    async load() {
      const keepMoney = trackBalanceRequest()
      const reply = await $API.activity.getItemlist()
      if (!isAccepted(reply)) return
      if (reply.user) keepMoney(reply.user.userAsset)
      identity.value = reply.withdrawalInfo ?? {}
    },
  }
}
