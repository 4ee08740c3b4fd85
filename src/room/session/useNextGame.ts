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
  /** Who is on his way out would be seated again unseen: the next game waits until he is refused. */
  readonly isLeaving: () => boolean
  /** The store still holds the game that has ended. */
  readonly onBegin: () => void
  readonly onJoined: () => void
  /** The room goes on without him; the server may have said why. */
  readonly onGiveUp: (reason: string) => void
}

/** Follows the room from a finished game into its next one. */
export const useNextGame = (
  { actionType = 'join', ...others }: NonNullable<RoomSpec<never>['join']> = {},
  { isLeaving, onBegin, onJoined, onGiveUp }: NextGameEvents,
) => {
  const game = useGame()
  const retry = useDelay()
  const dropEarlier = useLatest(() => game.gameId)
  const joinedGameId = shallowRef<Id>('')
  // Who sits in another room by now must not be pulled out of it.
  watch(() => game.gameId, retry.cancel)

  const join = async (gId: Id, refusals = 0): Promise<void> => {
    if (isLeaving()) return retry.start(retryDelay, () => void join(gId, refusals))
    const isWanted = dropEarlier()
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
      // He was told so before he came back.
      game.setBolKickOut(0)
      const background = reply.zroom?.backGroundIndex
      if (background !== undefined) game.setCurrentRoomBg(background)
      return onJoined()
    }
    // A lost answer says nothing of the room: only refusals count.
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

  /** The last game has ended, and the player isn't in the next one yet. */
  const isBetweenGames = () => !!game.newGameId && !sameId(game.newGameId, joinedGameId.value)
  return { isBetweenGames }
}
