import { hideLoading } from '@/kit'
import type { ImReplies, ImReply } from '@/records'
import { type Method, type Params, send, withRequestId } from './request'

/** In ms. Polls send more requests meanwhile, and lost ones must not block all connections. */
const replyTimeout = 11_000
/** Longer for what the player sends, in ms: it must not get lost. */
const changeTimeout = 15_000

/** Sends a request to the messaging server. Resolves with the reply, whose `code` is the result. */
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
