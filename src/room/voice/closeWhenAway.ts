import { watch } from 'vue'
import { useShown } from '@/kit'
import { useDelay } from '@/utils/timers'

/**
 * Closes the microphone when the player has been away for `ms` milliseconds. A sleeping phone runs
 * no timers, so the time is checked again when the player returns.
 */
export const closeWhenAway = (closeMicrophone: () => void, ms: number) => {
  const awayTimer = useDelay()
  let due = Infinity
  const close = () => {
    due = Infinity
    closeMicrophone()
  }
  watch(useShown(), (isShown) => {
    awayTimer.cancel()
    if (isShown) return void (Date.now() >= due && close())
    due = Date.now() + ms
    awayTimer.start(ms, close)
  })
}
