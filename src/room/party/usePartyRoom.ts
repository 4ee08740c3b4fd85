import { computed, ref } from 'vue'
import { toast } from '@/kit'
import { useRoomSession } from '@/room/session/useRoomSession'
import { standUp } from '@/room/session/takeSeat'
import { partyRoom } from '@/room/storyteller/spec'
import { useRoomMedia } from '@/room/voice/useRoomMedia'
import { useRoomVoice } from '@/room/voice/useRoomVoice'
import { isHost } from '@/room/waiting/hostOnly'
import { useGame } from '@/store'

/** Everything that a party does beside showing itself. */
export const usePartyRoom = () => {
  const game = useGame()
  const isSeated = computed(() => !!game.gameSelf && !game.bolSpectator)
  const voice = useRoomVoice({ isBarred: () => !isSeated.value || game.isBanned })
  const session = useRoomSession(partyRoom, voice)
  useRoomMedia()
  const hearsRoom = ref(true)

  return {
    ...session,
    isSeated,
    isSay: voice.isSay,
    toggleMicrophone: () => (game.isBanned ? toast('您已被禁言') : voice.toggle()),
    hearsRoom,
    toggleSound() {
      hearsRoom.value = !hearsRoom.value
      if (hearsRoom.value) voice.hearAll()
      else voice.hearNobody()
    },
    /** Down from the own seat; up goes whoever taps a free one. */
    clickMai() {
      if (isHost()) return toast('房主禁止下麦')
      if (!isSeated.value) return toast('请选择位置')
      return standUp(session)
    },
  }
}
