import { ref } from 'vue'
import { useDelay } from '@/utils/timers'

/** Longest time that a leaving panel stays on the screen. */
const leaveTime = 200

/**
 * Opening and closing of a room panel: `allShow` while it exists, `show` while it is open. Closing
 * tells the page at once; the panel goes when its leaving animation is over.
 */
export const usePanel = (emitClose: () => void = () => {}) => {
  const allShow = ref(false)
  const show = ref(false)
  const removal = useDelay()
  return {
    allShow,
    show,
    changeAllShow() {
      removal.cancel()
      allShow.value = true
      show.value = true
    },
    close() {
      if (!show.value) return
      show.value = false
      emitClose()
      removal.start(leaveTime, () => (allShow.value = false))
    },
  }
}
