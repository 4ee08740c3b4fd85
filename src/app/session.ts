import { reLaunch, storage, toast } from '@/kit'
import type { PushFrame } from '@/records'
import { dropHungRoom, leaveVoice } from '@/room/session/hungRoom'
import { catchUpTalks } from '@/room/storyteller/talks/talks'
import { useDialogue, useUser } from '@/store'
import { stopPolls } from '@/server/poll'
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
]

/** Removes what the phone stores about the signed-in account. */
export const forgetAccount = () => accountKeys.forEach((key) => storage.remove(key))

/** Leaves whatever outlives its page: polls, voice, the hung room, chats, notices, the connection. */
export const endSession = () => {
  const user = useUser()
  $Socket?.close()
  stopPolls()
  void leaveVoice()
  dropHungRoom()
  keepTalks([])
  useDialogue().setChatList([])
  user.clearWinningPrizesList()
  user.setInvitecodeRes({})
  user.setLoginNoticeConetntOne([])
  user.setLoginNoticeConetntTwo([])
  user.setBieJoinGroup_show(false)
}

const signedInElsewhere = () => {
  toast('您的账号已经在别的设备上登录')
  endSession()
  setTimeout(() => {
    forgetAccount()
    void reLaunch('/pages/users/login/index')
  }, 1500)
}

const receive = (frame: PushFrame, socket: WebSocketClient) => {
  if (storage.get('userInfo')) applyPush(frame, socket)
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
