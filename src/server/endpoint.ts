import { addressOf, sig } from '@/config'
import { http, storage } from '@/kit'
import type { ApiReply, Replies, UserLists } from '@/records'
import { asOne, forAccount, longPatience, type Params, readReply, tellLoss } from './request'

/**
 * Asks the game server in the player's name, also on a slow line. When no reply comes he is told so,
 * and there is none.
 */
export const askEndpoint = async <Path extends keyof Replies>(
  path: Path,
  fields: Params = {},
): Promise<ApiReply<Replies[Path]> | undefined> => {
  const query = asOne({ uId: storage.get('uid'), sig, ...fields })
  const asked = http({ url: addressOf(path), query, timeout: longPatience })
  const answer = await forAccount(query.uId, asked).catch(() => undefined)
  const reply = answer?.status === 200 ? readReply<Replies[Path]>(answer.body) : undefined
  if (!reply) tellLoss('当前无网络，请检查后重试')
  return reply
}

/** The same for people: what comes depends on the list. */
export const askUsers = <List extends keyof UserLists>(actionType: List, fields: Params = {}) =>
  askEndpoint('u/userlistaction', { actionType, ...fields }) as Promise<
    ApiReply<UserLists[List]> | undefined
  >
