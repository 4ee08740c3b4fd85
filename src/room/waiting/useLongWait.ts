import { ref, watch } from 'vue'
import { useGame } from '@/store'
import { useDelay } from '@/utils/timers'

/** ms */
const longWait = 16_000

/** Two have waited for others so long that they may like another game meanwhile. */
export const useLongWait = () => {
  const game = useGame()
  const isWaitingLong = ref(false)
  const wait = useDelay()
  watch(
    () => game.gameUserList.userNum,
    (players) => players === 2 && wait.start(longWait, () => (isWaitingLong.value = true)),
  )
  return isWaitingLong
}
