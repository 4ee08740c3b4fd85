/**
 * Requests about a room, e.g. to join, switch or leave it. If no reply arrives, a request is
 * normally sent again soon. A new request of the player ends the retries of earlier ones, which
 * could undo it. Only requests to leave another room are still repeated.
 */
import { type Params, quickRetry, requestChange } from './request'

/** Longest time for which a return to a room waits for the pending request to leave it, in ms. */
const maxExitWait = 2500

interface RoomAction {
  readonly isExit: boolean
  readonly gId: unknown
  /** Id of the room, which stays the same when the next game begins. */
  readonly zId: unknown
  settled?: Promise<unknown>
}

/** Actions that may be sent again if no reply arrives. */
const retryable = new Set<RoomAction>()
const actions = new WeakMap<Promise<unknown>, RoomAction>()
let actionCount = 0

const isSameRoom = (one: RoomAction, other: RoomAction) => {
  const by = one.zId && other.zId ? 'zId' : 'gId'
  return !!one[by] && `${one[by]}` === `${other[by]}`
}

/**
 * Sends a request about a room, e.g. to join it. `zId` is the room's number. It identifies the room
 * if `data` contains only the game's id (`gId`).
 */
export const requestRoomAction = (data: Params, zId: unknown = data.zId) => {
  const { actionType, gId } = data
  const action: RoomAction = { isExit: /^(leave|spectateout)$/.test(`${actionType}`), gId, zId }
  actionCount += 1
  const pendingExit =
    !action.isExit &&
    [...retryable].find((earlier) => earlier.isExit && isSameRoom(earlier, action))
  retryable.forEach((earlier) => {
    // Keep requests to leave another room: the player still wants to leave that room.
    if (!earlier.isExit || isSameRoom(earlier, action)) retryable.delete(earlier)
  })
  retryable.add(action)
  const mayRepeat = () => retryable.has(action)
  const ask = () => requestChange('g/submitaction', data, 'GET', { ...quickRetry, mayRepeat })
  // Let the request to leave arrive first: otherwise it could undo the return to the room.
  const answer = pendingExit && pendingExit.settled ? pendingExit.settled.then(ask) : ask()
  actions.set(answer, action)
  const end = () => stopRetrying(answer)
  const ended = answer.then(end, end)
  action.settled = Promise.race([ended, new Promise((resolve) => setTimeout(resolve, maxExitWait))])
  return answer
}

/** Call when an action needs no more retries, e.g. because a status has shown its result. */
export const stopRetrying = (answer: Promise<unknown>) => {
  const action = actions.get(answer)
  if (action) retryable.delete(action)
}

/** Call after sending an action. The returned function checks if it is still the last action. */
export const createLastActionCheck = () => {
  const own = actionCount
  return () => own === actionCount
}
