import { $API } from '@/api'
import { keepTalks } from '@/chat/chatList'
import { networkType, reLaunch, storage, toast } from '@/kit'
import { isAccepted } from '@/records'
import { closeHungRoom } from '@/room/session/hungRoom'
import { $Socket } from '@/server/webSocket'
import { useDialogue, useGame, useUser } from '@/store'

/** What the phone stores about an account. The rest serves whoever signs in next. */
const accountKeys = [
  'uid',
  'userInfo',
  'deviceId',
  'payAttackStatus',
  'realNameStatus',
  'canFillInviteCodeStatus',
  'youngStatus',
  'tecent_sig',
  'oldDate',
  'unopenedBag',
  'refusedBag',
  'unansweredRewards',
  'isNewcomer',
]
export const forgetAccount = () => accountKeys.forEach((key) => storage.remove(key))

/** Leaves whatever outlives its page: polls, voice, the hung room, the connection, and what the stores hold. */
export const endSession = () => {
  $Socket?.close()
  closeHungRoom()
  keepTalks([])
  useDialogue().forget()
  useGame().forget()
  useUser().forget()
}

/** Ends everything, and opens the sign-in page once the player has read why, whatever page is on top. */
const signOut = async (reason: string, readingTime: number) => {
  toast(reason)
  endSession()
  await new Promise((resolve) => setTimeout(resolve, readingTime))
  // Answers for an account that was still stored counted until now.
  endSession()
  forgetAccount()
  await reLaunch('/pages/users/login/index')
}

/** The player goes, also when the server doesn't hear of it. */
export const logOut = async () => {
  if ((await networkType()) === 'none') return toast('网络状况不佳，请检查后重试')
  const uId = storage.get('uid')
  if (uId) await $API.user.getSysLogout({ uId }).catch(() => console.warn('no answer to log-out'))
  forgetAccount()
  await signOut('退出登录成功', 1000)
}

/** Another phone has taken the account over. The page behind the notice shows it until it goes. */
export const leaveToOtherPhone = () => signOut('您的账号已经在别的设备上登录', 1500)

/** Deletes the account; nothing is left of it, nor of anything else that the phone stored. */
export const deleteAccount = async (proof: Parameters<typeof $API.user.loginoff>[0]) => {
  const { error } = await $API.user.loginoff(proof)
  if (!isAccepted({ error })) return toast(error.errmsg)
  // The store would hand them to the next player.
  useGame().setWaitMedalArr([])
  useGame().setOverMedalArr([])
  storage.clear()
  await signOut('注销成功', 1500)
}
