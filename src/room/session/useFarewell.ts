import { toast, useNextShow } from '@/kit'
import { leaveVoice } from '@/room/voice/channel'
import { useDelay } from '@/utils/timers'
import { markRoom } from './answered'
import { isResultOpen } from './nextGame'

/** ms */
const readingTime = 1500

/**
 * For a player without whom the room goes on: he hears it no more, reads how the last game ended, then
 * why he is out, and goes home.
 */
export const useFarewell = (goHome: () => void) => {
  const onceRead = useNextShow(() => !isResultOpen())
  const leaving = useDelay()
  let isSaid = () => false
  return {
    isSaid: () => isSaid(),
    say(reason: string) {
      const isHere = markRoom()
      isSaid = isHere
      void leaveVoice()
      onceRead(() => {
        if (!isHere()) return
        toast(reason)
        leaving.start(readingTime, () => isHere() && goHome())
      })
    },
  }
}
