import { hasRealName, syncStatus } from '@/account/accountStatus'
import { teenMayPlay } from '@/account/teenMode'
import { toastNoReply } from '@/server/request'

/**
 * Resolves with whether the player may enter rooms: the real name must be verified, and in teen
 * mode it must be playing time. Undefined if the server didn't reply.
 * The server is asked if the phone knows of no verified name: right after a sign-in, it knows
 * nothing. The time is checked even without a verified name, so that the player learns of both
 * problems.
 */
export const mayPlay = async () => {
  if (!hasRealName()) {
    const status = await syncStatus().catch(() => undefined)
    if (!status) return void toastNoReply()
  }
  return teenMayPlay() && hasRealName()
}
