import { watch } from 'vue'
import { StorytellerPhase as Phase } from '@/records'
import { useRoomSession } from '@/room/session/useRoomSession'
import { useWaitReport } from '@/room/session/useWaitReport'
import { useRoomMedia } from '@/room/voice/useRoomMedia'
import { useRoomVoice } from '@/room/voice/useRoomVoice'
import { useGame } from '@/store'
import { playStorySounds } from './sounds'
import { nightMusic } from './nightMusic'
import { storytellerRoom } from './spec'

/** Plays sounds when a vote, the night or the day begins. */
const usePhaseSounds = () => {
  const game = useGame()
  watch(
    () => game.phase,
    (phase, last) => {
      // Play no sound for players who have just entered: the phase began earlier.
      if (last < 0) return
      if (phase === Phase.vote) playStorySounds('startVote')
      if (phase === Phase.night) playStorySounds('night')
    },
  )
  watch(
    () => game.currentGameTime,
    (time) => time === 'day' && game.isStart && playStorySounds('day', 'xiaoniao'),
  )
}

/** Runs the polls, voice, music and sounds of a room with a human storyteller. */
export const useStorytellerRoom = () => {
  const game = useGame()
  const voice = useRoomVoice({ isBarred: () => game.bolSpectator || game.isBanned })
  const session = useRoomSession(storytellerRoom, voice)
  useRoomMedia({ music: nightMusic })
  usePhaseSounds()
  useWaitReport('Ostravel(真人说书)-开局时间', Phase.roleBoard)

  return {
    ...session,
    isSay: voice.isSay,
    toggleMicrophone: voice.toggle,
  }
}
