import { computed, ref } from 'vue'
import { toast } from '@/kit'
import { useRoomSession } from '@/room/session/useRoomSession'
import { standUp } from '@/room/session/takeSeat'
import { partyRoom } from '@/room/storyteller/spec'
import { useRoomMedia } from '@/room/voice/useRoomMedia'
import { useRoomVoice } from '@/room/voice/useRoomVoice'
import { isHost } from '@/room/waiting/hostOnly'
import { useGame } from '@/store'

/** Connects a party room to the server and the voice channel; returns its buttons' actions. */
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
    /** Leaves the player's seat. The host can't; a player without a seat is told to choose one. */
    clickMai() {
      if (isHost()) return toast('房主禁止下麦')
      if (!isSeated.value) return toast('请选择位置')
      return standUp(session)
    },
  }
}
