import {
  type ApiReply,
  type GameState,
  ImCode,
  type ImReply,
  received,
  type RoomStatus,
  sameId,
  type Sent,
} from '@/records'
import { useGame } from '@/store'
import { takeKick } from './kick'

/** Polls, pushes and single requests run side by side: an old status must not undo a newer one. */
export const isOutdated = ({ gId, serverTime }: GameState) => {
  const game = useGame()
  const { newestStatus } = game
  // Whole seconds: of two equal ones the later reply counts.
  if (sameId(newestStatus.gId, gId) && serverTime < newestStatus.serverTime) return true
  game.setNewestStatus({ gId, serverTime })
  return false
}

/** The state in a reply, whatever kind of room sent it. */
export const stateIn = (reply: unknown) => {
  const { data = reply } = reply as { readonly data?: unknown }
  const state = data as Partial<Sent<RoomStatus>> | null
  return state?.game ? (state as Sent<RoomStatus>) : undefined
}

/** So the servers answer who isn't in the room. An error tells nothing of him. */
export const isEmptyReply = (reply: unknown) => {
  const { code, error } = reply as Partial<ImReply & ApiReply>
  return Number(code ?? error?.errno) === ImCode.ok && !stateIn(reply)
}

type Reply<Status> = Pick<ImReply<Sent<Status>>, 'code' | 'data'>

/** The status in a reply, when it is news. That the player was removed counts in any case. */
export const newStatus = <Status extends RoomStatus>({ code, data }: Reply<Status>) => {
  takeKick(code)
  if (code !== ImCode.ok || !data || data === 'ping') return
  const status = received<Status>(data as Sent<Status>)
  if (!isOutdated(status.game)) return status
}

/** The same of a push: it may still tell of the room that the player has just left. */
export const pushedStatus = <Status extends RoomStatus>(push: Reply<Status>) => {
  const { game } = (push.data ?? {}) as { readonly game?: GameState }
  const isOfOther = game && !sameId(game.gId, useGame().gameId)
  return isOfOther ? undefined : newStatus<Status>(push)
}
