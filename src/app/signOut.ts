import { $API } from '@/api'
import { keepTalks } from '@/chat/chatList'
import { networkType, pageStack, reLaunch, storage, toast } from '@/kit'
import { isAccepted } from '@/records'
import { freeLink } from '@/room/entry/roomLink'
import { closeMinimisedRoom } from '@/room/session/minimisedRoom'
import { $Socket } from '@/server/webSocket'
import { useDialogue, useGame, useUser } from '@/store'
import { accountNames } from '@/store/stored'

export const forgetAccount = () => accountNames.forEach((name) => storage.remove(name))

/** A second tab of the browser may have signed in meanwhile: what is stored then is that account's. */
const forgetAccountOf = (uId: string) => {
  if (['', uId].includes(storage.get('uid'))) forgetAccount()
}

/** Leaves whatever outlives its page: polls, voice, the minimised room, the connection, and what the stores hold. */
export const endSession = () => {
  $Socket?.close()
  closeMinimisedRoom()
  keepTalks([])
  useDialogue().forget()
  useGame().forget()
  useUser().forget()
  // It has led only this player into its room.
  freeLink()
}

type Leave = () => Promise<void>

/** How the player himself is about to leave. */
let leaving: { readonly leave: Leave; readonly since: number } | undefined
const isLeavingBy = (leave: Leave) => void (leaving = { leave, since: Date.now() })
/** Who has got no answer for so long has stayed. ms */
const signOutTimeout = 60_000

/** Grows with each account that has gone. */
let signOuts = 0

/** Ends everything, and opens the sign-in page once the player has read why, whatever page is on top. */
const signOut = async (reason: string, readingTime: number, uId = '') => {
  leaving = undefined
  toast(reason)
  endSession()
  await new Promise((resolve) => setTimeout(resolve, readingTime))
  // Answers for an account that was still stored counted until now.
  endSession()
  forgetAccountOf(uId)
  signOuts += 1
  await reLaunch('/pages/users/login/index')
}

/** The page behind the notice shows the account until it goes. */
const signOutForOtherPhone = (uId: string) => signOut('您的账号已经在别的设备上登录', 1500, uId)

/** Who is still signed in there, in a browser, signs in anew: that ends his last session, too. */
const signInPages = /^pages\/users\/login\/(index|getPhone|authCode)$/

/**
 * The server ends the session of this account key. Another phone has taken the account over, unless the
 * player himself is leaving: then this is the answer that he waits for, and may be the only one.
 */
export const obeySignOut = async (uId: string) => {
  if (leaving && Date.now() - leaving.since < signOutTimeout) return leaving.leave()
  if (!signInPages.test(pageStack().at(-1) ?? '')) return signOutForOtherPhone(uId)
}

/** The player goes, also when the server doesn't hear of it. */
export const logOut = async () => {
  if ((await networkType()) === 'none') return toast('网络状况不佳，请检查后重试')
  const uId = storage.get('uid')
  const before = signOuts
  const leave = async () => {
    // Who has left already may be signing in, or be in again: some servers keep his key.
    if (signOuts !== before || storage.get('uid') !== uId) return
    forgetAccount()
    await signOut('退出登录成功', 1000)
  }
  isLeavingBy(leave)
  if (uId) await $API.user.getSysLogout({ uId }).catch(() => console.warn('no answer to log-out'))
  await leave()
}

/** Deletes the account; nothing is left of it, nor of anything else that the phone stored. */
export const deleteAccount = async (proof: Parameters<typeof $API.user.loginoff>[0]) => {
  const leave = async () => {
    // The store would hand them to the next player.
    useGame().setWaitMedalArr([])
    useGame().setOverMedalArr([])
    storage.clear()
    await signOut('注销成功', 1500)
  }
  const earlier = leaving
  isLeavingBy(leave)
  const { error } = await $API.user.loginoff(proof)
  if (isAccepted({ error })) return leave()
  // An earlier try without an answer may have succeeded.
  leaving = earlier
  toast(error.errmsg)
}
