/**
 * A player's steps into rooms, through them and out of them. One without an answer is soon sent again,
 * but only while it is his last: late, it would undo what he has done since.
 */
import { asOne, type Params, requestChange, urgent } from './request'

interface Step {
  readonly isWayOut: boolean
  readonly gId: unknown
  /** A room goes on with other games. */
  readonly zId: unknown
}

/** What may still be sent again, by `requestId`; also after a lost answer, for those who insist. */
const open = new Map<unknown, Step>()
const names = new WeakMap<Promise<unknown>, unknown>()

const isSameRoom = (one: Step, other: Step) => {
  const by = one.zId && other.zId ? 'zId' : 'gId'
  return !!one[by] && `${one[by]}` === `${other[by]}`
}

/** Whoever goes on elsewhere still wants to be out of the room that he left. */
const begin = (name: unknown, step: Step) => {
  open.forEach((earlier, other) => {
    if (!earlier.isWayOut || isSameRoom(earlier, step)) open.delete(other)
  })
  open.set(name, step)
}

/** `zId` tells the room of a step that names only its game. */
export const requestStep = (data: Params, zId: unknown = data.zId) => {
  const change = asOne(data)
  const { requestId, actionType, gId } = change
  const isWayOut = actionType === 'leave' || actionType === 'spectateout'
  if (!open.has(requestId)) begin(requestId, { isWayOut, gId, zId })
  const mayRepeat = () => open.has(requestId)
  const answer = requestChange('g/submitaction', change, 'GET', { ...urgent, mayRepeat })
  names.set(answer, requestId)
  answer.then(
    () => open.delete(requestId),
    () => {},
  )
  return answer
}

/** A status shows what the step was for, or its room has gone. */
export const callOff = (step: Promise<unknown>) => void open.delete(names.get(step))

export const isOpenStep = (requestId: string) => open.has(requestId)
