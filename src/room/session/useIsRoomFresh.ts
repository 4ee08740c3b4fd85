import { ref, watch } from 'vue'
import { useShown } from '@/kit'
import { useGame } from '@/store'

/**
 * Whether the player sees the room as it is. While he is elsewhere he doesn't; once he is back it
 * takes a status, for his phone may have slept through all that he remembers.
 */
export const useIsRoomFresh = () => {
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
