import { ref } from 'vue'
import { useDelay } from '@/utils/timers'
import { useLatest } from '@/utils/useLatest'

/** Longest time that a leaving panel stays on the screen. */
const leaveAnimationTime = 200

/**
 * Opening and closing of a room panel: `allShow` while it exists, `show` while it is open. Closing
 * tells the page at once; the panel goes when its leaving animation is over.
 *
 * What a panel waits for belongs to one opening: `const isOpen = dropEarlier()`, and after the answer
 * `if (isOpen()) close()`.
 */
export const usePanel = (emitClose: () => void = () => {}) => {
  const allShow = ref(false)
  const show = ref(false)
  const removal = useDelay()
  let openings = 0
  return {
    allShow,
    show,
    dropEarlier: useLatest(() => show.value && openings),
    changeAllShow() {
      openings += 1
      removal.cancel()
      allShow.value = true
      show.value = true
    },
    close() {
      if (!show.value) return
      show.value = false
      emitClose()
      removal.start(leaveAnimationTime, () => (allShow.value = false))
    },
  }
}
