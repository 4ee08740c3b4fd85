import { watch } from 'vue'
import { CardGamePhase as Phase } from '@/records'
import { useDelay } from '@/utils/timers'
import { useGame } from '@/store'
import { playTableSounds } from '../sounds'
import { isOwnTurn } from '../turn'

/** Time from the start of a turn until the player is reminded to play, in ms. */
const reminderDelay = 4500

/** Plays sounds: the claim of each play, e.g. "two queens", and a reminder to play. */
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
