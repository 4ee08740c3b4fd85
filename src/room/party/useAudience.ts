import { shallowRef, watch } from 'vue'
import { $API } from '@/api'
import { useShown } from '@/kit'
import { isAccepted, received, type SeatsReply, type SeatUser } from '@/records'
import { useGame } from '@/store'

/** Each listener adds so much to the pause until the list is asked for again. ms */
const pausePerListener = 20
/** About half of them fit beside each other. */
const maxFaces = 20

/**
 * The first of those who listen without a seat. They are asked for with every status that the player
 * sees, and less often where they are many: the list tells all of each.
 */
export const useAudience = () => {
  const game = useGame()
  const isShown = useShown()
  const shareArr = shallowRef<readonly SeatUser[]>([])
  let isAsking = false
  let nextRequest = 0
  const refresh = async () => {
    const { gameId } = game
    if (isAsking || !gameId || !isShown.value || performance.now() < nextRequest) return
    isAsking = true
    const reply = await $API.game.getSpectateList(gameId).catch(() => undefined)
    isAsking = false
    if (!isAccepted(reply) || game.gameId !== gameId) return
    const { user } = received<SeatsReply>(reply).userList
    shareArr.value = user.slice(0, maxFaces)
    nextRequest = performance.now() + user.length * pausePerListener
  }
  watch(() => game.newestStatus, refresh, { immediate: true })
  return shareArr
}
