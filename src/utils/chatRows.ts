import type { ChatMessage } from '@/records'

/** Time to wait for the push of a sent message, in ms. After that, the app requests the message. */
export const pushTimeout = 1500

/** Returns only the first row of each id. */
export const firstOfEachId = (rows: readonly ChatMessage[]) => {
  const seen = new Set<string>()
  return rows.filter(({ id }) => !seen.has(`${id}`) && seen.add(`${id}`))
}
