import { shallowRef, watch } from 'vue'
import { $API } from '@/api'
import { isAccepted, received, type SeatsReply, type SeatUser } from '@/records'
import { useGame } from '@/store'

/** Who listens without a seat; it is asked for with every status. */
export const useAudience = () => {
  const game = useGame()
  const shareArr = shallowRef<readonly SeatUser[]>([])
  let isAsking = false
  const refresh = async () => {
    const { gameId } = game
    if (isAsking || !gameId) return
    isAsking = true
    const reply = await $API.game.getSpectateList(gameId).catch(() => undefined)
    isAsking = false
    if (isAccepted(reply) && game.gameId === gameId)
      shareArr.value = received<SeatsReply>(reply).userList.user
  }
  watch(() => game.newestStatus, refresh, { immediate: true })
  return shareArr
}
