import { sig } from '@/config'
import { storage } from '@/kit'
import type { ApiReply, Replies, UserLists } from '@/records'
import { type Params, requestChange, tellLoss } from './request'

/**
 * Asks the game server in the player's name, also on a slow line. When no reply comes he is told so,
 * and there is none.
 */
export const askEndpoint = <Path extends keyof Replies>(
  path: Path,
  fields: Params = {},
): Promise<ApiReply<Replies[Path]> | undefined> =>
  requestChange(path, { uId: storage.get('uid'), sig, ...fields }).catch(() => {
    tellLoss('当前无网络，请检查后重试')
    return undefined
  })

/** The same for people: what comes depends on the list. */
export const askUsers = <List extends keyof UserLists>(actionType: List, fields: Params = {}) =>
  askEndpoint('u/userlistaction', { actionType, ...fields }) as Promise<
    ApiReply<UserLists[List]> | undefined
  >
