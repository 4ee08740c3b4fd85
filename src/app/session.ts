import { watch } from 'vue'
import { bringPrizes } from '@/account/prizes'
import { ownProfile } from '@/account/profile'
import {
  fetchMissingPictures,
  networkType,
  onAppShow,
  pushClientId,
  restartApp,
  retryMissingPictures,
  showWaiting,
  storage,
} from '@/kit'
import type { PushFrame } from '@/records'
import { catchUpTalks } from '@/room/storyteller/talks/talks'
import { useGame } from '@/store'
import { getChatList } from '@/chat/chatList'
import { $Socket, connect, connections, type WebSocketClient } from '@/server/webSocket'
import { applyPush } from './pushes'
import { endSession, forgetAccount, obeySignOut } from './signOut'

/**
 * Pushes that came before the own profile, which they need, each with the account that they were for.
 * Notices and prizes come only once.
 */
const earlyPushes: { readonly uId: string; readonly apply: () => void }[] = []
watch(ownProfile, (profile) => {
  if (!profile) return
  useGame().keepMedalsOf(profile.userBase.tolvaneId)
  bringPrizes()
  earlyPushes.splice(0).forEach(({ uId, apply }) => uId === storage.get('uid') && apply())
})

onAppShow(fetchMissingPictures)

const applyOrQueue = (frame: PushFrame, socket: WebSocketClient) => {
  if (ownProfile()) applyPush(frame, socket)
  // A later heartbeat tells the same again.
  else if (frame.event !== 'heartbeat')
    earlyPushes.push({ uId: socket.uId, apply: () => applyPush(frame, socket) })
}

const receive = (frame: PushFrame, socket: WebSocketClient) => {
  // Another tab may have signed in somebody else: he gets nothing that was for this player.
  if (socket.uId === storage.get('uid')) applyOrQueue(frame, socket)
  if (frame.event === 'loginout') void obeySignOut(socket.uId)
}

const loadMissed = () => {
  fetchMissingPictures()
  void getChatList()
  catchUpTalks().catch(() => {})
}

/**
 * Some networks let everything through but the long connection: there each try for one fetches what it
 * would have brought.
 */
const loadWithoutConnection = async () => {
  if (!(await getChatList())) return
  connections.value += 1
  retryMissingPictures()
  catchUpTalks().catch(() => {})
}

/** Whom this tab of the browser shows. */
let shownAccount = ''

/** Connects the signed-in player: at the start of the app and after every sign-in. */
export const startSession = () => {
  shownAccount = storage.get('uid')
  if (!shownAccount) return
  connect(receive, loadMissed, loadWithoutConnection)
  bringPrizes()
}

/**
 * To be called before a sign-in is stored: the last player may have signed out in another tab, which left
 * everything open in this one, or not at all.
 */
export const clearStaleSession = () => {
  endSession()
  if (!storage.get('uid')) return
  forgetAccount()
  // It names this phone, whoever signs in.
  storage.set('deviceId', pushClientId())
}

/** Another tab may have signed in somebody else: what is done here would be done in his name. */
const restartForNewAccount = async () => {
  const uId = storage.get('uid')
  if (!shownAccount || !uId || uId === shownAccount) return
  // A tab that comes back is both shown and used.
  shownAccount = ''
  // What servers send him with the day's first connection would be gone with the restart.
  $Socket?.close()
  showWaiting('正在切换账号')
  // Without a line the browser's own page would take the app's place.
  while ((await networkType()) === 'none') await new Promise((resolve) => setTimeout(resolve, 1000))
  restartApp()
}
onAppShow(restartForNewAccount)
// Windows beside each other are shown all the time.
addEventListener('focus', restartForNewAccount)
