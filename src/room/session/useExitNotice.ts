import { toast, useWhenShown } from '@/kit'
import { leaveVoice } from '@/room/voice/channel'
import { useDelay } from '@/utils/timers'
import { markRoom } from './replyOrStatus'
import { isResultOpen } from './nextGame'

/** ms */
const readingTime = 1500

/**
 * For a player without whom the room goes on: he hears it no more, reads how the last game ended, then
 * why he is out, and goes home.
 */
export const useExitNotice = (goHome: () => void) => {
  const whenResultRead = useWhenShown(() => !isResultOpen())
  const leaving = useDelay()
  let isHere = () => false
  let exitReason = ''
  return {
    show(reason: string) {
      isHere = markRoom()
      exitReason = reason
      void leaveVoice()
      whenResultRead(() => {
        if (!isHere()) return
        toast(exitReason)
        leaving.start(readingTime, () => isHere() && goHome())
      })
    },
    /** He does not want to wait for how the game ended. False for who is still in the room. */
    skipResult() {
      if (!isHere()) return false
      toast(exitReason)
      goHome()
      return true
    },
  }
}
