/*
 * Passes each push to the handler of its event, after checking whether the frame ends the play
 * time. An event without a handler is ignored.
 */
import type { PushFrame } from '@/records'
import { useDialogue } from '@/store'
import { accountPushes } from './account'
import type { WebSocketClient } from '@/server/webSocket'
import type { Handler } from './handler'
import { roomPushes } from './room'

const handlers = new Map<string, Handler<never>>(
  Object.entries({ ...accountPushes, ...roomPushes }),
)

const endPlayTime = () => {
  const dialogue = useDialogue()
  dialogue.setYoung(false)
  dialogue.setChenmiShow(true)
}

/** Applies a push to the stores. */
export const applyPush = (frame: PushFrame, socket: WebSocketClient) => {
  if (`${frame.young_limit}` === '0') endPlayTime()
  try {
    handlers.get(frame.event)?.(frame.content as never, frame, socket)
  } catch (error) {
    // Logged and not thrown again, so that one broken push doesn't reach the socket's code as an
    // error.
    console.error(`the push ${frame.event} could not be applied`, error)
  }
}
