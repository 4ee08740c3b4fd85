import { type ApiReply, ImCode, type ImReply, isAccepted } from '@/records'

/**
 * Returns the text that `PageState` shows instead of data that the server didn't send: the server's
 * message, or 加载失败 if it sent none. Returns undefined if no reply arrived.
 */
export const refusalText = (reply: ApiReply | ImReply | undefined) => {
  if (!reply) return
  // In accepted replies without data, the message isn't meant for players, e.g. "success".
  const message = () => {
    if (!('error' in reply)) return reply.code !== ImCode.ok && reply.message
    return !isAccepted(reply) && (reply.error.usermsg || reply.error.errmsg)
  }
  return message() || '加载失败'
}
