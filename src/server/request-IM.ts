import { hideLoading } from '@/kit'
import type { ImReplies, ImReply } from '@/records'
import { type Method, type Params, send, withRequestId } from './request'

/** Polls ask again meanwhile, and a browser has six connections: dead ones must not take them all. */
const replyTimeout = 11_000
/** What the player sends is worth waiting for. */
const changeTimeout = 15_000

/** Asks the messaging server. Resolves with the reply, whose `code` tells the outcome. */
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
