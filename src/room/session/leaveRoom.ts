import { $API } from '@/api'
import { ApiErrno, type ApiReply, isAccepted } from '@/records'
import { emptySeats, useGame } from '@/store'

/**
 * Leaves a seat or stops watching. While the request is under way the lobby does not bring the
 * player back. The reply is undefined when there was no answer.
 */
export const leaveRoom = async (gId: number | string) => {
  const game = useGame()
  game.setExiting(true)
  try {
    const actionType = game.bolSpectator ? 'spectateout' : 'leave'
    // The room in the bubble, or the open one.
    const zId = game.hangingRoom.zId ?? game.roomId
    const reply = await $API.game.submitAction({ gId, actionType }, zId)
    // The answer may come when the player sits in another room already.
    const isOpen = `${game.gameId}` === `${gId}`
    if (isOpen && isAccepted(reply)) game.setGameUserList(emptySeats)
    return reply
  } catch {
    return undefined
  } finally {
    game.setExiting(false)
  }
}

/**
 * Only a running game keeps a player in. Servers may refuse who is no longer in the room; where he is,
 * the home tab asks.
 */
export const isLetOut = ({ error }: ApiReply) => error.errno !== ApiErrno.gameRunning
