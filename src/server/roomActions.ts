/**
 * A player's steps into rooms, through them and out of them. One without an answer is soon sent again,
 * but only while it is his last: late, it would undo what he has done since.
 */
import { type Params, quickRetry, requestChange } from './request'

/** After this time a way out without an answer is lost, or has arrived. ms */
const maxExitWait = 2500

interface RoomAction {
  readonly isExit: boolean
  readonly gId: unknown
  /** A room goes on with other games. */
  readonly zId: unknown
  settled?: Promise<unknown>
}

/** Those that may be sent again. */
const retryable = new Set<RoomAction>()
const actions = new WeakMap<Promise<unknown>, RoomAction>()
let actionCount = 0

const isSameRoom = (one: RoomAction, other: RoomAction) => {
  const by = one.zId && other.zId ? 'zId' : 'gId'
  return !!one[by] && `${one[by]}` === `${other[by]}`
}

/** `zId` tells the room of a step that names only its game. */
export const requestRoomAction = (data: Params, zId: unknown = data.zId) => {
  const { actionType, gId } = data
  const action: RoomAction = { isExit: /^(leave|spectateout)$/.test(`${actionType}`), gId, zId }
  actionCount += 1
  const pendingExit =
    !action.isExit &&
    [...retryable].find((earlier) => earlier.isExit && isSameRoom(earlier, action))
  retryable.forEach((earlier) => {
    // Whoever goes on elsewhere still wants to be out of the room that he left.
    if (!earlier.isExit || isSameRoom(earlier, action)) retryable.delete(earlier)
  })
  retryable.add(action)
  const mayRepeat = () => retryable.has(action)
  const ask = () => requestChange('g/submitaction', data, 'GET', { ...quickRetry, mayRepeat })
  // On a line of its own the way back could arrive before the way out, which would undo it.
  const answer = pendingExit && pendingExit.settled ? pendingExit.settled.then(ask) : ask()
  actions.set(answer, action)
  const end = () => stopRetrying(answer)
  const ended = answer.then(end, end)
  action.settled = Promise.race([ended, new Promise((resolve) => setTimeout(resolve, maxExitWait))])
  return answer
}

/** What the step was for is there, or nobody wants it any more. */
export const stopRetrying = (answer: Promise<unknown>) => {
  const action = actions.get(answer)
  if (action) retryable.delete(action)
}

/** Right after a step: tells from then on whether it is still the last one. */
export const markRoomAction = () => {
  const own = actionCount
  return () => own === actionCount
}
