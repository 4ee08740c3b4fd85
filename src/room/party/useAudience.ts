import { shallowRef, watch } from 'vue'
import { $API } from '@/api'
import { useShown } from '@/kit'
import { isAccepted, received, type SeatsReply, type SeatUser } from '@/records'
import { useGame } from '@/store'

/** Delay before the list of listeners is requested again, in ms per listener in the list. */
const pausePerListener = 20
/** Limit of portraits; about half of them fit on the screen. */
const maxPortraits = 20

/**
 * Returns the first players without a seat. While the page is visible, a new status reloads the
 * list. A long list is reloaded less often, because it contains all details of each player.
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
    shareArr.value = user.slice(0, maxPortraits)
    nextRequest = performance.now() + user.length * pausePerListener
  }
  watch(() => game.newestStatus, refresh, { immediate: true })
  return shareArr
}
