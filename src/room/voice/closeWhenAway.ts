import { watch } from 'vue'
import { useShown } from '@/kit'
import { useDelay } from '@/utils/timers'

/**
 * Closes the microphone of a player who is away for so long, in milliseconds. A phone that sleeps runs no
 * timers: then the clock tells, when he is back.
 */
export const closeWhenAway = (closeMicrophone: () => void, ms: number) => {
  const waiting = useDelay()
  let due = Infinity
  const close = () => {
    due = Infinity
    closeMicrophone()
  }
  watch(useShown(), (isShown) => {
    waiting.cancel()
    if (isShown) return void (Date.now() >= due && close())
    due = Date.now() + ms
    waiting.start(ms, close)
  })
}
