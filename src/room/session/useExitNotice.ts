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
  const onceRead = useWhenShown(() => !isResultOpen())
  const leaving = useDelay()
  let isHere = () => false
  let why = ''
  return {
    say(reason: string) {
      isHere = markRoom()
      why = reason
      void leaveVoice()
      onceRead(() => {
        if (!isHere()) return
        toast(why)
        leaving.start(readingTime, () => isHere() && goHome())
      })
    },
    /** He does not want to wait for how the game ended. False for who is still in the room. */
    cutShort() {
      if (!isHere()) return false
      toast(why)
      goHome()
      return true
    },
  }
}
