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
import { storeIfRemoved } from './kick'

/**
 * Limit for the delay of a reply, in s: requests time out earlier. If a polled status seems to be
 * older than the newest one by more than this, it isn't late: the server's clock was set back, or
 * another server with a slower clock has replied.
 */
const maxReplyDelay = 15

/**
 * Stores the time of a status as the newest. Returns false if a newer status of this game arrived
 * first: replies and pushes can overtake each other, and an old status must not undo a newer one.
 */
export const registerStatus = ({ gId, serverTime }: GameState, isPush = false) => {
  const game = useGame()
  const { newestStatus } = game
  // The time is in whole seconds: of two statuses with the same time, the later reply counts.
  const age = sameId(newestStatus.gId, gId) ? newestStatus.serverTime - serverTime : 0
  // Ignore older pushes, however old they are: after a phone has slept, pushes may be minutes late.
  if (age > 0 && (isPush || age < maxReplyDelay)) return false
  game.setNewestStatus({ gId, serverTime })
  return true
}

/** Returns the status in a reply, for any room type; undefined if there is none. */
export const stateIn = (reply: unknown) => {
  const { data = reply } = reply as { readonly data?: unknown }
  const state = data as Partial<Sent<RoomStatus>> | null
  return state?.game ? (state as Sent<RoomStatus>) : undefined
}

/** Whether a reply is accepted but empty: the player isn't in the room, or nothing is new. */
export const isEmptyReply = (reply: unknown) => {
  const { code, error } = reply as Partial<ImReply & ApiReply>
  return Number(code ?? error?.errno) === ImCode.ok && !stateIn(reply)
}

type Reply<Status> = Pick<ImReply<Sent<Status>>, 'code' | 'data'>

/**
 * Returns the status in a reply or push; undefined if it is outdated or missing. If the player was
 * removed from the room, this is stored in any case.
 */
export const newStatus = <Status extends RoomStatus>(
  { code, data }: Reply<Status>,
  isPush = false,
) => {
  storeIfRemoved(code)
  if (code !== ImCode.ok || !data || data === 'ping') return
  const status = received<Status>(data as Sent<Status>)
  if (registerStatus(status.game, isPush)) return status
}

/** Returns the status in a push, like `newStatus`; undefined if it belongs to another game. */
export const pushedStatus = <Status extends RoomStatus>(push: Reply<Status>) => {
  const { game } = (push.data ?? {}) as { readonly game?: GameState }
  const isOfOther = game && !sameId(game.gId, useGame().gameId)
  return isOfOther ? undefined : newStatus<Status>(push, true)
}
