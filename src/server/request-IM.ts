import { hideLoading } from '@/kit'
import type { ImReplies, ImReply } from '@/records'
import { type Method, type Params, send, withRequestId } from './request'

/**
 * Time to wait for a reply, in ms. Browsers limit the number of pending requests, so lost polls
 * must end before they block new requests.
 */
const replyTimeout = 11_000
/** Time to wait for the reply to a change, in ms: longer, so that fewer messages fail. */
const changeTimeout = 15_000

/** Sends a request to the messaging server. Resolves even if the server refuses: see `code`. */
export const requestIM = async <Path extends keyof ImReplies>(
  path: Path,
  data: Params = {},
  method: Method = 'GET',
): Promise<ImReply<ImReplies[Path]>> => {
  const isChange = method === 'POST'
  const answer = await send(path, isChange ? withRequestId(data) : data, method, {
    timeout: isChange ? changeTimeout : replyTimeout,
  }).catch((failure: unknown) => {
    hideLoading()
    throw failure
  })
  const reply = answer.body as ImReply<ImReplies[Path]> | null
  if (answer.status !== 200 || typeof reply !== 'object' || !reply?.code) throw answer
  return { ...reply, code: Number(reply.code) }
}
