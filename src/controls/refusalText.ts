import { type ApiReply, ImCode, type ImReply } from '@/records'

/**
 * Returns the text that `PageState` shows instead of data that the server didn't send: the server's
 * message, or 加载失败 if it sent none. Returns undefined if no reply arrived.
 */
export const refusalText = (reply: ApiReply | ImReply | undefined) => {
  if (!reply) return
  const message = () => {
    if ('error' in reply) return reply.error.usermsg || reply.error.errmsg
    // In accepted replies, the messaging server's message is "success".
    return reply.code !== ImCode.ok && reply.message
  }
  return message() || '加载失败'
}
