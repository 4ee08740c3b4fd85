import { hasRealName, syncStatus } from '@/account/accountStatus'
import { teenMayPlay } from '@/account/teenMode'
import { tellNoAnswer } from '@/server/request'

/**
 * Who may enter a room: players with a passed real-name check and, in teen mode, only at the allowed
 * time. Makes both checks, so that the player hears of all that is missing. Only the server says no:
 * right after a sign-in the phone knows nothing yet. Undefined when there was no answer.
 */
export const mayPlay = async () => {
  if (!hasRealName()) {
    const status = await syncStatus().catch(() => undefined)
    if (!status) return void tellNoAnswer()
  }
  return teenMayPlay() && hasRealName()
}
