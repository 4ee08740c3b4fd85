/** Limit of stored replies. Repeats mostly arrive within seconds, so old replies can be deleted. */
const maxStoredReplies = 1000
const replies = new Map<string, Promise<unknown>>()

/**
 * Carries out a change once. If the player sends the same path and `requestId` again, the reply or
 * refusal is the same: browsers and the app repeat requests whose reply was lost.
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
  if (replies.size > maxStoredReplies) replies.delete(replies.keys().next().value!)
  return reply
}
