import { $API } from '@/api'
import { storeChats } from '@/chat/chatList'
import { networkType, pageStack, reLaunch, storage, toast } from '@/kit'
import { isAccepted } from '@/records'
import { allowSameLink } from '@/room/session/roomLink'
import { closeMinimisedRoom } from '@/room/session/minimisedRoom'
import { $Socket } from '@/server/webSocket'
import { useDialogue, useGame, useUser } from '@/store'
import { accountNames } from '@/store/stored'

export const forgetAccount = () => accountNames.forEach((name) => storage.remove(name))

/** Removes the account's stored values, unless another tab has signed in another account. */
const forgetAccountOf = (uId: string) => {
  if (['', uId].includes(storage.get('uid'))) forgetAccount()
}

/** Ends what outlives its page: polls, voice, minimised room, connection, data in the stores. */
export const endSession = () => {
  $Socket?.close()
  closeMinimisedRoom()
  storeChats([])
  useDialogue().forget()
  useGame().forget()
  useUser().forget()
  // Let the next player open the same link again.
  allowSameLink()
}

type Leave = () => Promise<void>

/** Last sign-out or account deletion that the player has requested; undefined once it is done. */
let leaving: { readonly leave: Leave; readonly since: number } | undefined
const setLeaving = (leave: Leave) => void (leaving = { leave, since: Date.now() })
/** Time for which a requested sign-out counts as pending, in ms. */
const signOutTimeout = 60_000

/** Number of completed sign-outs. */
let signOuts = 0

/** Ends the session, shows the reason, and opens the sign-in page after `readingTime` (ms). */
const signOut = async (reason: string, readingTime: number, uId = '') => {
  leaving = undefined
  toast(reason)
  endSession()
  await new Promise((resolve) => setTimeout(resolve, readingTime))
  // Clear the stores again: late replies may have filled them while the account was still stored.
  endSession()
  forgetAccountOf(uId)
  signOuts += 1
  await reLaunch('/pages/users/login/index')
}

/**
 * Signs the player out because another phone has signed in. The account stays stored until the
 * sign-in page opens, because the page behind the message still shows the account's data.
 */
const signOutForOtherPhone = (uId: string) => signOut('您的账号已经在别的设备上登录', 1500, uId)

/**
 * Sign-in pages. If the session ends while such a page is open, the reason is the player's own new
 * sign-in: show no message.
 */
const signInPages = /^pages\/users\/login\/(index|getPhone|authCode)$/

/**
 * Call when the server ends the session of this account key. Usually another phone has signed in.
 * But if the player is signing out or deleting the account, this may be the only reply to that
 * request.
 */
export const obeySignOut = async (uId: string) => {
  if (leaving && Date.now() - leaving.since < signOutTimeout) return leaving.leave()
  if (!signInPages.test(pageStack().at(-1) ?? '')) return signOutForOtherPhone(uId)
}

/** Signs the player out, even if the server doesn't reply, but not without a network. */
export const logOut = async () => {
  if ((await networkType()) === 'none') return toast('网络状况不佳，请检查后重试')
  const uId = storage.get('uid')
  const before = signOuts
  const leave = async () => {
    // The player may be signed out already, or even signed in again with the same account key.
    if (signOuts !== before || storage.get('uid') !== uId) return
    forgetAccount()
    await signOut('退出登录成功', 1000)
  }
  setLeaving(leave)
  if (uId)
    await $API.user
      .getSysLogout({ uId })
      .catch(() => console.warn('the server has not replied to the sign-out'))
  await leave()
}

/** Deletes the account and all values in `storage`. If the server refuses, shows its message. */
export const deleteAccount = async (proof: Parameters<typeof $API.user.loginoff>[0]) => {
  const leave = async () => {
    // Empty the lists of medals in the store, too: otherwise, the next player would get the medals.
    useGame().setWaitMedalArr([])
    useGame().setOverMedalArr([])
    storage.clear()
    await signOut('注销成功', 1500)
  }
  const earlier = leaving
  setLeaving(leave)
  const { error } = await $API.user.loginoff(proof)
  if (isAccepted({ error })) return leave()
  // The account wasn't deleted. But an earlier request to sign out or delete it may have succeeded
  // without a reply: then the server ends the session, and `obeySignOut` completes that request.
  leaving = earlier
  toast(error.errmsg)
}
