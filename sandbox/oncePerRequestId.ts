/** So many changes are remembered; a browser repeats one at once. */
const maxReplies = 1000
const replies = new Map<string, Promise<unknown>>()

/**
 * Does a change once. Browsers send a request again by themselves when its line was cut: the same
 * `requestId` gets the same answer, also when that was a refusal.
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
