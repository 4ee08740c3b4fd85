import { sig } from '@/config'
import { http, storage } from '@/kit'
import type { ApiReply } from '@/records'
import { forAccount, longPatience, type Params, readReply, tellLoss } from './request'

/**
 * Asks an address of `EndpointTable` in the player's name, also on a slow line. When no reply comes he
 * is told so, and there is none.
 */
export const askEndpoint = async <T extends ApiReply = ApiReply>(
  url: string,
  fields: Params = {},
): Promise<T | undefined> => {
  const query = { uId: storage.get('uid'), sig, ...fields }
  const asked = http({ url, query, timeout: longPatience })
  const answer = await forAccount(query.uId, asked).catch(() => undefined)
  const reply = answer?.status === 200 ? readReply<T>(answer.body) : undefined
  if (!reply) tellLoss('当前无网络，请检查后重试')
  return reply
}
