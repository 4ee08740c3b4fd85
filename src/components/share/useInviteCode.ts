import { ref } from 'vue'
import { isAccepted } from '@/records'
import { askEndpoint } from '@/server/endpoint'

/** The player's own invite code, for friends who came without his link. */
export const useInviteCode = () => {
  const code = ref('')
  const load = async () => {
    if (code.value) return
    const reply = await askEndpoint('sys/fetchinvatecode')
    if (isAccepted(reply)) code.value = reply.invateCode ?? ''
  }
  void load()
  return { code, load }
}
