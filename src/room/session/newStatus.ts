import { type GameState, ImCode, type ImReply, type RoomStatus } from '@/records'
import { useGame } from '@/store'
import { takeKick } from './kick'

/** Polls, pushes and single requests run side by side: an old status must not undo a newer one. */
export const isOutdated = ({ gId, serverTime }: GameState) => {
  const game = useGame()
  const { newestStatus } = game
  // Whole seconds: of two equal ones the later reply counts.
  if (newestStatus.gId === gId && serverTime < newestStatus.serverTime) return true
  game.setNewestStatus({ gId, serverTime })
  return false
}

/** Who is no longer in a room gets replies without its state. */
export const hasStatusIn = (reply: unknown) => {
  const { data, game = data } = reply as { readonly data?: unknown; readonly game?: unknown }
  return typeof game === 'object' && game !== null
}

type Reply<Status> = Pick<ImReply<Status>, 'code' | 'data'>

/** The status in a reply, when it is news. That the player was removed counts in any case. */
export const newStatus = <Status extends RoomStatus>({ code, data }: Reply<Status>) => {
  takeKick(code)
  if (code === ImCode.ok && data && data !== 'ping' && !isOutdated(data.game)) return data
}

/** The same of a push: it may still tell of the room that the player has just left. */
export const pushedStatus = <Status extends RoomStatus>(push: Reply<Status>) => {
  const { data } = push
  const isOfOther = data && data !== 'ping' && `${data.game.gId}` !== `${useGame().gameId}`
  return isOfOther ? undefined : newStatus(push)
}
