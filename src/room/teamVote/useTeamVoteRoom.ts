import { computed, watch } from 'vue'
import { onHide } from '@/kit'
import { TeamVotePhase as Phase } from '@/records'
import { useGame } from '@/store'
import { useDelay } from '@/utils/timers'
import { useClips } from '@/room/voice/useClips'
import { useRoomMedia } from '@/room/voice/useRoomMedia'
import { useRoomSession } from '@/room/session/useRoomSession'
import { useRoomVoice } from '@/room/voice/useRoomVoice'
import { useWaitReport } from '@/room/session/useWaitReport'
import { gameSBack } from './status'
import { useSpeakingTurns } from './useSpeakingTurns'
import { currentVariant } from './variant'

/** Voice channel of a room in which players speak in turns. */
const useVoice = () => {
  const voice = useRoomVoice({
    isTurnToSpeak: () => turns.isMyTurn.value && !useGame().isBanned,
    onJoined: () => turns.afterJoin(),
  })
  const turns = useSpeakingTurns(voice)
  return { voice, turns }
}

/** Connects a team-vote room to the server, voice and sounds; returns its buttons' actions. */
export const useTeamVoteRoom = () => {
  const game = useGame()
  const { session: spec, hasVoice, events, dealMusic, repeatsPhase } = currentVariant()
  const { voice, turns } = hasVoice ? useVoice() : {}
  if (!hasVoice) useClips()
  const session = useRoomSession({ ...spec, overPhase: Phase.over, applyStatus: gameSBack }, voice)
  // Rooms without voice don't play a click on each tap. Otherwise, the voice engine of an earlier
  // room would play the clicks, and everybody at a real table would hear them.
  const media = hasVoice ? useRoomMedia({ clipFolder: '_doc/gameMusic/' }) : undefined
  useWaitReport(events.wait, Phase.start)

  if (repeatsPhase) onHide(() => game.setAnnouncedPhase(''))

  const music = useDelay()
  watch(
    () => game.gameStatus === Phase.roleGrab,
    (begins) =>
      begins &&
      dealMusic &&
      music.start(dealMusic.after, () => media?.playMusic(dealMusic.file, dealMusic)),
  )

  return {
    ...session,
    isSay: computed(() => !!voice?.isSay.value),
    isTurnToSpeak: computed(() => !!voice?.isTurnToSpeak.value),
    toggleMicrophone: () => voice?.toggle(),
    async overSay() {
      await turns?.overSay()
      session.refreshStatus()
    },
  }
}
