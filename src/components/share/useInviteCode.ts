import { ref } from 'vue'
import { isAccepted } from '@/records'
import { fetchOrToast } from '@/server/requestOrToast'

/** Loads the player's own invite code. `load` tries again if that has failed. */
export const useInviteCode = () => {
  const code = ref('')
  const load = async () => {
    if (code.value) return
    const reply = await fetchOrToast('sys/fetchinvatecode')
    if (isAccepted(reply)) code.value = reply.invateCode ?? ''
  }
  void load()
  return { code, load }
}
