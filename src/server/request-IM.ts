import { hideLoading } from '@/kit'
import type { ImReplies, ImReply } from '@/records'
import { asOne, type Method, type Params, send } from './request'

/** Whoever asks for something asks again; a line that died must not hold him up. */
const patience = 15_000

/** Asks the messaging server. Resolves with the reply, whose `code` tells the outcome. */
export const requestIM = async <Path extends keyof ImReplies>(
  path: Path,
  data: Params = {},
  method: Method = 'GET',
): Promise<ImReply<ImReplies[Path]>> => {
  const sent = method === 'POST' ? asOne(data) : data
  const answer = await send(path, sent, method, patience).catch((failure: unknown) => {
    hideLoading()
    throw failure
  })
  const reply = answer.body as ImReply<ImReplies[Path]> | null
  if (answer.status !== 200 || typeof reply !== 'object' || !reply?.code) throw answer
  return { ...reply, code: Number(reply.code) }
}
