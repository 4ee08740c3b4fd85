import { ref } from 'vue'
import { hasRealName } from '@/account/accountStatus'
import { teenMayPlay } from '@/account/teenMode'

/**
 * Who may enter a room: players with a passed real-name check and, in teen mode, only at the
 * allowed time. A page that uses it places the pop-ups `realName` and `chenmi`.
 */
export const useEntryGate = () => {
  const realnameShow = ref(false)
  return {
    realnameShow,
    /** Makes both checks, so that the player sees at once all that is missing. */
    canGoGame() {
      if (!hasRealName()) realnameShow.value = true
      return teenMayPlay() && hasRealName()
    },
  }
}
