import { shallowRef, watch } from 'vue'
import { $API } from '@/api'
import { type Id, isAccepted, sameId } from '@/records'
import { useGame } from '@/store'
import { useDelay } from '@/utils/timers'
import { useLatest } from '@/utils/useLatest'
import { clearGame } from './clearAllStatus'
import type { RoomSpec } from './roomSpec'

const retryDelay = 2000
const maxRefusals = 3

interface NextGameEvents {
  /** Whether the player is leaving: joining the next game would undo that, so joining waits. */
  readonly isLeaving: () => boolean
  /** Called before the store changes to the next game. */
  readonly onBegin: () => void
  readonly onJoined: () => void
  /** Called when the player can't join the next game, with a reason for the player. */
  readonly onGiveUp: (reason: string) => void
}

/** Joins the room's next game when the last one is over. Spectators watch it. */
export const useNextGame = (
  { actionType = 'join', ...others }: NonNullable<RoomSpec<never>['join']> = {},
  { isLeaving, onBegin, onJoined, onGiveUp }: NextGameEvents,
) => {
  const game = useGame()
  const retry = useDelay()
  const markLatest = useLatest(() => game.gameId)
  const joinedGameId = shallowRef<Id>('')
  // Cancel the retry when another game opens: a late request to join the old game could take the
  // player out of the new one.
  watch(() => game.gameId, retry.cancel)

  const join = async (gId: Id, refusals = 0): Promise<void> => {
    if (isLeaving()) return retry.start(retryDelay, () => void join(gId, refusals))
    const isWanted = markLatest()
    const reply = await $API.game
      .submitAction({
        gId,
        actionType: game.bolSpectator ? 'spectate' : actionType,
        ...others,
      })
      .catch(() => undefined)
    if (!isWanted()) return
    if (isAccepted(reply)) {
      joinedGameId.value = gId
      // The player is in the room again: if the player was removed before, that no longer counts.
      game.setBolKickOut(0)
      const background = reply.zroom?.backGroundIndex
      if (background !== undefined) game.setCurrentRoomBg(background)
      return onJoined()
    }
    // A lost reply doesn't mean that the player can't join: count only refusals.
    const refused = refusals + (reply ? 1 : 0)
    const isOut = refused > maxRefusals || game.bolKickOut
    if (!reply || !isOut) return retry.start(retryDelay, () => void join(gId, refused))
    onGiveUp(reply.error.usermsg || '游戏链接异常，请重新连接')
  }

  watch(
    () => (isLeaving() ? '' : game.newGameId),
    (gId) => {
      if (!gId || sameId(gId, game.gameId)) return
      onBegin()
      clearGame()
      game.setGameId(gId)
      void join(gId)
    },
  )

  /** Whether the last game has ended and the player hasn't joined the next one yet. */
  const isBetweenGames = () => !!game.newGameId && !sameId(game.newGameId, joinedGameId.value)
  return { isBetweenGames }
}
