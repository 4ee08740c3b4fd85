import { toast, useWhenShown } from '@/kit'
import { leaveVoice } from '@/room/voice/channel'
import { useDelay } from '@/utils/timers'
import { createStillHereCheck } from './replyOrStatus'
import { isResultOpen } from './nextGame'

/** Time to read the toast before the home tab opens, in ms. */
const readingTime = 1500

/**
 * Call `show` when the player is no longer in the room: it leaves the voice channel, waits until
 * the last game's result is closed, shows the reason, and opens the home tab.
 */
export const useExitNotice = (goHome: () => void) => {
  const whenResultRead = useWhenShown(() => !isResultOpen())
  const leaving = useDelay()
  let isHere = () => false
  let exitReason = ''
  return {
    show(reason: string) {
      isHere = createStillHereCheck()
      exitReason = reason
      void leaveVoice()
      whenResultRead(() => {
        if (!isHere()) return
        toast(exitReason)
        leaving.start(readingTime, () => isHere() && goHome())
      })
    },
    /** Opens the home tab even if a result is open; false if the player is still in the room. */
    skipResult() {
      if (!isHere()) return false
      toast(exitReason)
      goHome()
      return true
    },
  }
}
