import { type Host, hostOf } from '@/config'
import { storage } from '@/kit'
import type { ImReplies, Replies } from '@/records'

const known = () => storage.get('doesOnce') || {}

/**
 * Whether the server carries out a change only once if the request arrives twice. The server shows
 * that by returning the `requestId`. Otherwise, the app normally doesn't repeat changes by itself.
 */
export const recognisesRepeats = (host: Host) => known()[host] === true

/**
 * Stores for `recognisesRepeats` whether the reply contains the id of the change. Survives a
 * restart.
 */
export const noteReply = (
  path: keyof Replies | keyof ImReplies,
  requestId: unknown,
  body: unknown,
) => {
  if (!requestId || typeof body !== 'object' || !body) return
  const host = hostOf(path)
  const isIdReturned = (body as { readonly requestId?: unknown }).requestId === requestId
  if (isIdReturned !== recognisesRepeats(host))
    storage.set('doesOnce', { ...known(), [host]: isIdReturned })
}
