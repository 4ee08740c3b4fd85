import { watch } from 'vue'
import { $API } from '@/api'
import { storage } from '@/kit'
import { TeamVotePhase as Phase } from '@/records'
import { useGame } from '@/store'
import { useDelay } from '@/room/frame/timers'
import { type RoomMediaOptions, useRoomMedia } from '@/room/voice/useRoomMedia'
import { useRoomSession } from '@/room/session/useRoomSession'
import { useRoomVoice } from '@/room/voice/useRoomVoice'
import { useWaitReport } from '@/room/session/useWaitReport'
import { gameSBack } from './status'
import { useSpeakingTurns } from './useSpeakingTurns'

const dealMusic = { file: '_doc/gameMusic/fapai.mp3', after: 1000, volume: 70, cycle: 1 }

/** Everything that a team-vote room does beside showing itself. */
export const useTeamVoteRoom = ({ showBarrage }: Pick<RoomMediaOptions, 'showBarrage'>) => {
  const game = useGame()
  const voice = useRoomVoice({ onJoined: () => turns.afterJoin() })
  const turns = useSpeakingTurns(voice)
  const session = useRoomSession(
    {
      typePages: { 3: '/pages/affair/gameH/gameH' },
      overPhase: Phase.over,
      askStatus: (about) => $API.short.gameS({ uId: storage.get('uid'), ...about }),
      applyStatus: gameSBack,
      askMessages: (about) => $API.short.gameM({ uId: storage.get('uid'), ...about }),
      messageOptions: { skipsOwnGifts: true },
      arrow: 'leave',
      hasBackSwipe: true,
      closeMicrophoneAfter: 27_000,
      rejoinsVoice: true,
    },
    voice,
  )
  const media = useRoomMedia({ clipFolder: '_doc/gameMusic/', showBarrage })
  useWaitReport('Tolvane-开局时间', Phase.start)

  const music = useDelay()
  watch(
    () => game.gameStatus === Phase.roleGrab,
    (begins) =>
      begins && music.start(dealMusic.after, () => media.playMusic(dealMusic.file, dealMusic)),
  )

  return {
    ...session,
    isSay: voice.isSay,
    toggleMicrophone: voice.toggle,
    inTurns: turns.inTurns,
    async overSay() {
      await turns.overSay()
      session.refreshStatus()
    },
    playGift: media.playGift,
  }
}
