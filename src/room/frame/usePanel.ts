import { ref } from 'vue'
import { useDelay } from '@/utils/timers'
import { useLatest } from '@/utils/useLatest'

/** Duration of a panel's closing animation, in ms. */
const closeAnimationTime = 200

/**
 * Opens and closes a room panel. `show` becomes false when the panel begins to close, `allShow`
 * when the closing animation is over.
 *
 * A late reply must not close a panel that was closed and reopened after the request. So call
 * `const isOpen = markLatest()` before the request, and `if (isOpen()) close()` after the reply.
 */
export const usePanel = (emitClose: () => void = () => {}) => {
  const allShow = ref(false)
  const show = ref(false)
  const removalTimer = useDelay()
  let openings = 0
  return {
    allShow,
    show,
    markLatest: useLatest(() => show.value && openings),
    changeAllShow() {
      openings += 1
      removalTimer.cancel()
      allShow.value = true
      show.value = true
    },
    close() {
      if (!show.value) return
      show.value = false
      emitClose()
      removalTimer.start(closeAnimationTime, () => (allShow.value = false))
    },
  }
}
