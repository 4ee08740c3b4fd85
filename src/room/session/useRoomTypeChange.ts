import { computed, ref, watch } from 'vue'
import { redirectTo, withQuery } from '@/kit'
import { received, type RoomStatus, waitingPhase } from '@/records'
import { useGame } from '@/store'
import { useDelay } from '@/utils/timers'
import { stateIn } from './newStatus'
import { isResultOpen } from './nextGame'
import type { RoomSpec } from './roomSpec'

const retryDelay = 2000

interface Conditions {
  readonly whenShown: (step: () => void) => void
  readonly isBetweenGames: () => boolean
  readonly isLeaving: () => boolean
}

/**
 * The host may turn the room into another kind: its players follow to the page of that, each once he
 * sees the room. How the last game ended he reads before, unless the next one begins.
 */
export const useRoomTypeChange = (
  { typePages: pages = {}, overPhase }: Pick<RoomSpec<never>, 'typePages' | 'overPhase'>,
  { whenShown, isBetweenGames, isLeaving }: Conditions,
) => {
  const game = useGame()
  const retry = useDelay()
  const hasOtherGameBegun = ref(false)
  const page = computed(() => pages[game.zType ?? -1])
  const isDue = computed(
    () =>
      !!page.value &&
      !game.bolKickOut &&
      !isLeaving() &&
      !isBetweenGames() &&
      (hasOtherGameBegun.value || !isResultOpen()),
  )
  const typeChange = {
    isFollowing: false,
    /**
     * This page can't show the state of another kind of room: it only sees what becomes of it. False
     * for every other reply.
     */
    handleOtherType(reply: unknown) {
      const state = stateIn(reply)
      if (!state) return false
      const { zroom, game: now, nextGId } = state
      const isPlayed = now.status > waitingPhase
      // Some servers send the 0 of a running game as a text.
      const hasEnded = isPlayed && Number(nextGId) > 0
      const isOwnEnd = hasEnded && now.status === overPhase
      hasOtherGameBegun.value = isPlayed && !isOwnEnd
      // How his own game ended he reads here, whatever the room has become meanwhile.
      if (isOwnEnd) return false
      if (page.value || pages[zroom.zType]) game.setZType(zroom.zType)
      if (page.value) return true
      // Turned into another kind and back while he was away: what has ended is a game of that kind.
      if (hasEnded) {
        game.setBolSpectator(received<RoomStatus>(state).bolSpectator === 1)
        game.setNewGameId(nextGId)
      }
      return hasEnded
    },
  }

  const follow = async () => {
    // Two ways would end each other: the page would close as if he had left.
    if (!isDue.value || typeChange.isFollowing) return
    typeChange.isFollowing = true
    const query = { gId: game.gameId, zId: game.roomId }
    typeChange.isFollowing = await redirectTo(withQuery(page.value, query))
    if (!typeChange.isFollowing) retry.start(retryDelay, () => whenShown(follow))
  }
  watch(isDue, (due) => due && whenShown(follow))
  return typeChange
}
