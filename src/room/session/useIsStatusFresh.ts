import { ref, watch } from 'vue'
import { useShown } from '@/kit'
import { useGame } from '@/store'

/**
 * Whether the page shows the room's current state. False while the page is hidden, and then until
 * the next status: the phone may have slept.
 */
export const useIsStatusFresh = () => {
  const game = useGame()
  const isShown = useShown()
  const isFresh = ref(isShown.value)
  watch(isShown, () => (isFresh.value = false), { flush: 'sync' })
  watch(
    () => game.newestStatus,
    () => (isFresh.value = isShown.value),
  )
  return isFresh
}
