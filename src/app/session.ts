import { watch } from 'vue'
import { ownProfile } from '@/account/profile'
import { reLaunch, storage, toast } from '@/kit'
import type { PushFrame } from '@/records'
import { closeHungRoom } from '@/room/session/hungRoom'
import { catchUpTalks } from '@/room/storyteller/talks/talks'
import { useDialogue, useGame, useUser } from '@/store'
import { getChatList, keepTalks } from '@/chat/chatList'
import { $Socket, connect, type WebSocketClient } from '@/server/webSocket'
import { applyPush } from './pushes'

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
  'isNewcomer',
]

/** Removes what the phone stores about the signed-in account. */
export const forgetAccount = () => accountKeys.forEach((key) => storage.remove(key))

/** Pushes that came before the own profile, which they need. Notices and prizes come only once. */
let early: (() => void)[] = []
watch(ownProfile, (profile) => {
  if (!profile) return
  useGame().keepMedalsOf(profile.userBase.tolvaneId)
  early.splice(0).forEach((apply) => apply())
})

/** Leaves whatever outlives its page: polls, voice, the hung room, the connection, and what the stores hold. */
export const endSession = () => {
  $Socket?.close()
  early = []
  closeHungRoom()
  keepTalks([])
  useDialogue().forget()
  useGame().forget()
  useUser().forget()
}

const signedInElsewhere = () => {
  toast('您的账号已经在别的设备上登录')
  endSession()
  setTimeout(() => {
    // Until now answers still counted.
    endSession()
    forgetAccount()
    void reLaunch('/pages/users/login/index')
  }, 1500)
}

const receive = (frame: PushFrame, socket: WebSocketClient) => {
  if (ownProfile()) applyPush(frame, socket)
  // A later heartbeat tells the same again.
  else if (frame.event !== 'heartbeat') early.push(() => applyPush(frame, socket))
  if (frame.event === 'loginout') signedInElsewhere()
}

const catchUp = () => {
  void getChatList()
  catchUpTalks().catch(() => {})
}

/** Connects the signed-in player: at the start of the app and after every sign-in. */
export const startSession = () => {
  if (storage.get('uid')) connect(receive, catchUp)
}
