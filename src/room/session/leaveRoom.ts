import { $API } from '@/api'
import { ApiErrno, type ApiReply, isAccepted } from '@/records'
import { emptySeats, useGame } from '@/store'

/**
 * Asks the server to let the player leave a room, as a player or spectator. Resolves with undefined
 * if there was no reply. While the request is pending, the home tab doesn't reopen the room.
 */
export const leaveRoom = async (gId: number | string) => {
  const game = useGame()
  game.setExiting(true)
  try {
    const actionType = game.bolSpectator ? 'spectateout' : 'leave'
    // Number of the minimised room; if no room is minimised, number of the open room.
    const zId = game.hangingRoom.zId ?? game.roomId
    const reply = await $API.game.submitAction({ gId, actionType }, zId)
    // The player may be in another room by the time the reply arrives: keep the seats there.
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
 * Whether this reply to a request to leave means that the player is out of the room: only a running
 * game prevents that. After other errors, the player was probably out already; if not, the home tab
 * shows the room again.
 */
export const isLetOut = ({ error }: ApiReply) => error.errno !== ApiErrno.gameRunning
