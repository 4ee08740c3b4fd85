/**
 * A player's steps into rooms, through them and out of them. One without an answer is soon sent again,
 * but only while it is his last: late, it would undo what he has done since.
 */
import { type Params, requestChange, urgent } from './request'

/** After this time a way out without an answer is lost, or has arrived. ms */
const longestWait = 2500

interface Step {
  readonly isWayOut: boolean
  readonly gId: unknown
  /** A room goes on with other games. */
  readonly zId: unknown
  isAnswered?: Promise<unknown>
}

/** Those that may be sent again. */
const open = new Set<Step>()
const steps = new WeakMap<Promise<unknown>, Step>()
let taken = 0

const isSameRoom = (one: Step, other: Step) => {
  const by = one.zId && other.zId ? 'zId' : 'gId'
  return !!one[by] && `${one[by]}` === `${other[by]}`
}

/** `zId` tells the room of a step that names only its game. */
export const requestStep = (data: Params, zId: unknown = data.zId) => {
  const { actionType, gId } = data
  const step: Step = { isWayOut: /^(leave|spectateout)$/.test(`${actionType}`), gId, zId }
  taken += 1
  const left =
    !step.isWayOut && [...open].find((earlier) => earlier.isWayOut && isSameRoom(earlier, step))
  open.forEach((earlier) => {
    // Whoever goes on elsewhere still wants to be out of the room that he left.
    if (!earlier.isWayOut || isSameRoom(earlier, step)) open.delete(earlier)
  })
  open.add(step)
  const mayRepeat = () => open.has(step)
  const ask = () => requestChange('g/submitaction', data, 'GET', { ...urgent, mayRepeat })
  // On a line of its own the way back could arrive before the way out, which would undo it.
  const answer = left && left.isAnswered ? left.isAnswered.then(ask) : ask()
  steps.set(answer, step)
  const end = () => callOff(answer)
  const ended = answer.then(end, end)
  step.isAnswered = Promise.race([
    ended,
    new Promise((resolve) => setTimeout(resolve, longestWait)),
  ])
  return answer
}

/** What the step was for is there, or nobody wants it any more. */
export const callOff = (answer: Promise<unknown>) => {
  const step = steps.get(answer)
  if (step) open.delete(step)
}

/** Right after a step: tells from then on whether it is still the last one. */
export const markStep = () => {
  const own = taken
  return () => own === taken
}
