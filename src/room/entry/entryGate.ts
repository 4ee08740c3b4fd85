import { hasRealName, syncStatus } from '@/account/accountStatus'
import { teenMayPlay } from '@/account/teenMode'
import { toastNoReply } from '@/server/request'

/**
 * Resolves with whether the player may enter rooms: the real name must be verified, and in teen
 * mode it must be playing time. Undefined if the server didn't reply.
 * Asks the server if no verified name is stored on the phone, for example right after a sign-in.
 * Checks the time even without a verified name, so that the player learns of both problems.
 */
export const mayPlay = async () => {
  if (!hasRealName()) {
    const status = await syncStatus().catch(() => undefined)
    if (!status) return void toastNoReply()
  }
  return teenMayPlay() && hasRealName()
}
