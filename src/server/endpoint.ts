import { sig } from '@/config'
import { storage } from '@/kit'
import type { ApiReply, Replies, UserLists } from '@/records'
import { requestReward } from './once'
import { type Params, requestChange, tellLoss } from './request'

const inHisName =
  (ask: typeof requestChange) =>
  <Path extends keyof Replies>(
    path: Path,
    fields: Params = {},
  ): Promise<ApiReply<Replies[Path]> | undefined> =>
    ask(path, { uId: storage.get('uid'), sig, ...fields }).catch(() => {
      tellLoss('当前无网络，请检查后重试')
      return undefined
    })

/**
 * Asks the game server in the player's name, also on a slow line. When no reply comes he is told so,
 * and there is none.
 */
export const askEndpoint = inHisName(requestChange)

/** The same for a reward. */
export const claimAtEndpoint = inHisName(requestReward)

/** The same for people: what comes depends on the list. */
export const askUsers = <List extends keyof UserLists>(actionType: List, fields: Params = {}) =>
  askEndpoint('u/userlistaction', { actionType, ...fields }) as Promise<
    ApiReply<UserLists[List]> | undefined
  >
