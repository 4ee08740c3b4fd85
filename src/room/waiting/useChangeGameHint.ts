import { ref, watch } from 'vue'
import { useGame } from '@/store'
import { useDelay } from '@/utils/timers'

/** Time after which the host is reminded that the room can change to another game, in ms. */
const longWait = 16_000

/** Returns a ref that becomes true `longWait` after the number of players has become two. */
export const useChangeGameHint = () => {
  const game = useGame()
  const isWaitingLong = ref(false)
  const wait = useDelay()
  watch(
    () => game.gameUserList.userNum,
    (players) => players === 2 && wait.start(longWait, () => (isWaitingLong.value = true)),
  )
  return isWaitingLong
}
