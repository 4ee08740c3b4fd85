import type { ChatMessage } from '@/records'

/** Time after which a push that hasn't arrived counts as lost, in ms. */
export const pushTimeout = 1500

/** Returns only the first row of each id. */
export const firstOfEachId = (rows: readonly ChatMessage[]) => {
  const seen = new Set<string>()
  return rows.filter(({ id }) => !seen.has(`${id}`) && seen.add(`${id}`))
}
