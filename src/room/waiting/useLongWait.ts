import { ref, watch } from 'vue'
import { useGame } from '@/store'
import { useDelay } from '@/utils/timers'

/** Time after which players may like another game, in ms. */
const longWait = 16_000

/** Returns true 16 s after the room had two players: then the host is offered another game. */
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
