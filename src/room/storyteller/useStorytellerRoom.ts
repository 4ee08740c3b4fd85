import { watch } from 'vue'
import { StorytellerPhase as Phase } from '@/records'
import { useRoomSession } from '@/room/session/useRoomSession'
import { useWaitReport } from '@/room/session/useWaitReport'
import { effect } from '@/room/voice/effect'
import { useRoomMedia } from '@/room/voice/useRoomMedia'
import { useRoomVoice } from '@/room/voice/useRoomVoice'
import { useGame } from '@/store'
import { storytellerRoom } from './spec'

const clips = (...names: readonly string[]) =>
  useGame().setGameCBgAudioArray(names.map((name) => effect(`_doc/gamecMusic/${name}.mp3`)))

/** What is heard when a phase begins, and when day breaks. */
const usePhaseSounds = () => {
  const game = useGame()
  watch(
    () => game.gameStatus,
    (phase) => {
      if (phase === Phase.vote) clips('startVote')
      if (phase === Phase.night) clips('night')
    },
  )
  watch(
    () => game.currentGameTime,
    (time) => time === 'day' && game.isStart && clips('day', 'xiaoniao'),
  )
}

/** Everything that a room with a storyteller does beside showing itself. */
export const useStorytellerRoom = () => {
  const game = useGame()
  const voice = useRoomVoice({ isBarred: () => game.bolSpectator || game.isBanned })
  const session = useRoomSession(storytellerRoom, voice)
  const media = useRoomMedia({
    music: {
      file: '_doc/gameMusic/god_bgm.mp3',
      volume: 80,
      plays: () => game.isStart && game.currentGameTime === 'night',
    },
  })
  usePhaseSounds()
  useWaitReport('Ostravel(真人说书)-开局时间', Phase.roleBoard)

  return {
    ...session,
    isSay: voice.isSay,
    toggleMicrophone: voice.toggle,
    playGift: media.playGift,
  }
}
