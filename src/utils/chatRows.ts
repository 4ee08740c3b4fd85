import type { ChatMessage } from '@/records'

/** A push takes no longer than this, or it was lost. ms */
export const pushTimeout = 1500

/** Rows without repetitions: the first with an id stays. */
export const firstOfEachId = (rows: readonly ChatMessage[]) => {
  const seen = new Set<string>()
  return rows.filter(({ id }) => !seen.has(`${id}`) && seen.add(`${id}`))
}
