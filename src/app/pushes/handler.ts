import type { PushContents, PushFrame } from '@/records'
import type { WebSocketClient } from '@/server/webSocket'

export type Handler<Content> = (content: Content, frame: PushFrame, socket: WebSocketClient) => void

export type Handlers = { readonly [Event in keyof PushContents]?: Handler<PushContents[Event]> }

/** For events that count only with a success code and something to apply. */
export const whenOk =
  <Content>(apply: (content: Content) => void): Handler<Content> =>
  (content, { code }) => {
    if (Number(code) === 200 && (content as unknown) !== 'ping') apply(content)
  }
