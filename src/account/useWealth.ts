import { ref, shallowRef } from 'vue'
import { $API } from '@/api'
import { ApiErrno, type WithdrawalInfo } from '@/records'
import { ownProfile } from './profile'

/** The own wealth and the identity to which it is paid out. Nothing of it is kept on the phone. */
export const useWealth = () => {
  const wealth = ref(ownProfile()?.userAsset.wealthNum ?? 0)
  const identity = shallowRef<Partial<WithdrawalInfo>>()
  return {
    wealth,
    identity,
    /** Rejects without an answer. */
    async load() {
      const reply = await $API.activity.getItemlist()
      if (reply.error.errno !== ApiErrno.ok) return
      wealth.value = Number(reply.user?.userAsset.wealthNum ?? wealth.value)
      identity.value = reply.withdrawalInfo ?? {}
    },
  }
}
