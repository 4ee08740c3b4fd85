/** So many changes are remembered; a browser repeats one at once. */
const kept = 1000
const answers = new Map<string, Promise<unknown>>()

/**
 * Does a change once. Browsers send a request again by themselves when its line was cut: the same
 * `requestId` gets the same answer, also when that was a refusal.
 */
export function once(call: string, requestId: string | undefined, work: () => unknown): unknown {
  if (!requestId) return work()
  const key = `${call} ${requestId}`
  const known = answers.get(key)
  if (known) return known
  const answer = new Promise((resolve) => resolve(work()))
  answers.set(key, answer)
  if (answers.size > kept) answers.delete(answers.keys().next().value!)
  return answer
}
