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
 * Follows the host's change of the room type: opens the page of the new type once the old page is
 * visible. If the last game's result is open, waits until it is closed or the next game begins.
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
     * Returns whether the status belongs to a game of another room type, which this page can't
     * show. Then only the room type, the next game and `bolSpectator` are stored.
     */
    handleOtherType(reply: unknown) {
      const state = stateIn(reply)
      if (!state) return false
      const { zroom, game: now, nextGId } = state
      const isPlayed = now.status > waitingPhase
      // Some servers send "0" instead of 0 while a game is running.
      const hasEnded = isPlayed && Number(nextGId) > 0
      const isOwnEnd = hasEnded && now.status === overPhase
      hasOtherGameBegun.value = isPlayed && !isOwnEnd
      // The result of the player's own game shows on this page, whatever type the room has now.
      if (isOwnEnd) return false
      if (page.value || pages[zroom.zType]) game.setZType(zroom.zType)
      if (page.value) return true
      // The host has changed the room type and changed it back. The game that ended was of the
      // other type: join the next game.
      if (hasEnded) {
        game.setBolSpectator(received<RoomStatus>(state).bolSpectator === 1)
        game.setNewGameId(nextGId)
      }
      return hasEnded
    },
  }

  const follow = async () => {
    // A second navigation would cancel the first: the page would close as if the player left.
    if (!isDue.value || typeChange.isFollowing) return
    typeChange.isFollowing = true
    const query = { gId: game.gameId, zId: game.roomId }
    typeChange.isFollowing = await redirectTo(withQuery(page.value, query))
    if (!typeChange.isFollowing) retry.start(retryDelay, () => whenShown(follow))
  }
  watch(isDue, (due) => due && whenShown(follow))
  return typeChange
}
