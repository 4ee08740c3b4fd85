import { type Host, hostOf } from '@/config'
import { storage } from '@/kit'
import type { ImReplies, Replies } from '@/records'

const known = () => storage.get('doesOnce') || {}

/**
 * A server may not know the `requestId` of a change, and do it again with each request. So the app
 * sends one again by itself only where the last reply has returned the id: there it is done once.
 */
export const doesOnce = (host: Host) => known()[host] === true

/** Reads that in the reply to a change. The phone remembers it: after a start the line is no better. */
export const noteReply = (
  path: keyof Replies | keyof ImReplies,
  requestId: unknown,
  body: unknown,
) => {
  if (!requestId || typeof body !== 'object' || !body) return
  const host = hostOf(path)
  const isIdReturned = (body as { readonly requestId?: unknown }).requestId === requestId
  if (isIdReturned !== doesOnce(host)) storage.set('doesOnce', { ...known(), [host]: isIdReturned })
}
