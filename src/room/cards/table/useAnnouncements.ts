import { watch } from 'vue'
import { CardGamePhase as Phase } from '@/records'
import { useDelay } from '@/utils/timers'
import { useGame } from '@/store'
import { playTableSounds } from '../sounds'
import { isOwnTurn } from '../turn'

/** ms until a player who does nothing is reminded */
const reminderDelay = 4500

/** The voice that says what was played, and reminds the player of his turn. */
export const useAnnouncements = () => {
  const game = useGame()
  const reminder = useDelay()
  watch(
    () => game.videoSeqId,
    () => {
      const { gameStatus, lastProduceCount, curRoundLuckCard } = game
      if (gameStatus === Phase.play && lastProduceCount > 0)
        playTableSounds(`${lastProduceCount}${curRoundLuckCard}`)
      reminder.start(reminderDelay, () => isOwnTurn() && playTableSounds('pdsb'))
    },
    { immediate: true },
  )
}
