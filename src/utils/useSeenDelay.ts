import { watch } from 'vue'
import { useShown } from '@/kit'
import { useDelay } from './timers'

/** Runs one action after a delay. The delay pauses while the player doesn't see the page. */
export const useSeenDelay = () => {
  const isShown = useShown()
  const delay = useDelay()
  let step: (() => void) | undefined
  let left = 0
  let since = 0

  const run = () => {
    since = Date.now()
    delay.start(left, () => {
      const due = step
      step = undefined
      due?.()
    })
  }
  const pause = () => {
    delay.cancel()
    left = Math.max(0, left - (Date.now() - since))
  }
  // Pause at once: a locked phone may sleep before anything else runs.
  watch(isShown, (shown) => step && (shown ? run() : pause()), { flush: 'sync' })

  return {
    start(ms: number, action: () => void) {
      step = action
      left = ms
      if (isShown.value) run()
      else delay.cancel()
    },
    cancel() {
      step = undefined
      delay.cancel()
    },
  }
}
