/** Number of replies to keep. Browsers repeat a request at once, so old replies aren't needed. */
const maxReplies = 1000
const replies = new Map<string, Promise<unknown>>()

/**
 * Carries out a change once, and returns the same reply or refusal for all requests with the same
 * `requestId`. Browsers repeat requests by themselves when the connection was lost.
 */
export function oncePerRequestId(
  call: string,
  requestId: string | undefined,
  work: () => unknown,
): unknown {
  if (!requestId) return work()
  const key = `${call} ${requestId}`
  const known = replies.get(key)
  if (known) return known
  const reply = new Promise((resolve) => resolve(work()))
  replies.set(key, reply)
  if (replies.size > maxReplies) replies.delete(replies.keys().next().value!)
  return reply
}
