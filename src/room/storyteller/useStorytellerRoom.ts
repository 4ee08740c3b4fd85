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

/** What is heard when a phase begins, and when day breaks. */
const usePhaseSounds = () => {
  const game = useGame()
  watch(
    () => game.phase,
    (phase, last) => {
      // Who comes in just now has missed the beginning.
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

/** Everything that a room with a storyteller does beside showing itself. */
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
