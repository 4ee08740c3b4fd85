import type { ChatMessage } from '@/records'

/** Time to wait until a sent message returns as a push, in ms. After that, the app requests it. */
export const pushTimeout = 1500

/** Returns only the first row of each id. */
export const firstOfEachId = (rows: readonly ChatMessage[]) => {
  const seen = new Set<string>()
  return rows.filter(({ id }) => !seen.has(`${id}`) && seen.add(`${id}`))
}
