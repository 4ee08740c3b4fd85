import { ref } from 'vue'
import { hasRealName, syncStatus } from '@/account/accountStatus'
import { teenMayPlay } from '@/account/teenMode'
import { tellNoAnswer } from '@/server/request'

/**
 * Who may enter a room: players with a passed real-name check and, in teen mode, only at the
 * allowed time. A page that uses it places the pop-ups `realName` and `chenmi`.
 */
export const useEntryGate = () => {
  const realnameShow = ref(false)
  /**
   * Makes both checks, so that the player sees at once all that is missing. Only the server says no:
   * right after a sign-in the phone knows nothing yet. Undefined when there was no answer.
   */
  const mayPlay = async () => {
    if (!hasRealName()) {
      const status = await syncStatus().catch(() => undefined)
      if (!status) return void tellNoAnswer()
      realnameShow.value = !hasRealName()
    }
    return teenMayPlay() && hasRealName()
  }
  return {
    realnameShow,
    mayPlay,
    canGoGame: async () => !!(await mayPlay()),
  }
}
