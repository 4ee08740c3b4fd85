import type { ChatMessage } from '@/records'

/** Rows without repetitions: the first with an id stays. */
export const firstOfEachId = (rows: readonly ChatMessage[]) => {
  const seen = new Set<string>()
  return rows.filter(({ id }) => !seen.has(`${id}`) && seen.add(`${id}`))
}
