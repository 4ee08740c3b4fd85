import { sig } from '@/config'
import { storage } from '@/kit'
import type { ApiReply, Replies, UserLists } from '@/records'
import { requestReward } from './once'
import { type Params, request, requestChange, toastUnlessSignedOut } from './request'

/**
 * Makes a request function that handles a missing reply: it shows a toast, unless the player has
 * signed out since, and resolves with undefined.
 */
const orToast =
  (send: typeof request) =>
  <Path extends keyof Replies>(
    path: Path,
    fields: Params = {},
  ): Promise<ApiReply<Replies[Path]> | undefined> =>
    send(path, { uId: storage.get('uid'), sig, ...fields }).catch(() => {
      toastUnlessSignedOut('当前无网络，请检查后重试')
      return undefined
    })

/** Loads data. If no reply arrives, shows a toast and resolves with undefined. */
export const fetchOrToast = orToast(request)

/**
 * Changes something on the server. If no reply arrives, shows a toast and resolves with undefined.
 */
export const changeOrToast = orToast(requestChange)

/** Claims a reward. If no reply arrives, shows a toast and resolves with undefined. */
export const claimOrToast = orToast(requestReward)

/** Loads players with `fetchOrToast`. The type of the reply depends on `actionType`. */
export const fetchUsersOrToast = <List extends keyof UserLists>(
  actionType: List,
  fields: Params = {},
) =>
  fetchOrToast('u/userlistaction', { actionType, ...fields }) as Promise<
    ApiReply<UserLists[List]> | undefined
  >
