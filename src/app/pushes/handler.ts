import type { PushContents, PushFrame } from '@/records'
import type { WebSocketClient } from '@/server/webSocket'

export type Handler<Content> = (content: Content, frame: PushFrame, socket: WebSocketClient) => void

export type Handlers = { readonly [Event in keyof PushContents]?: Handler<PushContents[Event]> }

/** Returns a handler that ignores failed pushes, and those without content ("ping"). */
export const whenOk =
  <Content>(apply: (content: Content) => void): Handler<Content> =>
  (content, { code }) => {
    if (Number(code) === 200 && (content as unknown) !== 'ping') apply(content)
  }
