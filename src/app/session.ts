import { watch } from 'vue'
import { showUnclaimedPrizes } from '@/account/prizes'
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
 * Pushes that arrived before the player's profile, each with its account. They can't be applied
 * without the profile, so keep them until it has loaded: the servers may send them only once.
 */
const pushesBeforeProfile: { readonly uId: string; readonly apply: () => void }[] = []
watch(ownProfile, (profile) => {
  if (!profile) return
  useGame().keepMedalsOf(profile.userBase.tolvaneId)
  showUnclaimedPrizes()
  pushesBeforeProfile.splice(0).forEach(({ uId, apply }) => uId === storage.get('uid') && apply())
})

onAppShow(fetchMissingPictures)

const applyOrQueue = (frame: PushFrame, socket: WebSocketClient) => {
  if (ownProfile()) applyPush(frame, socket)
  // Don't queue heartbeats: the next heartbeat has the same content.
  else if (frame.event !== 'heartbeat')
    pushesBeforeProfile.push({ uId: socket.uId, apply: () => applyPush(frame, socket) })
}

const receive = (frame: PushFrame, socket: WebSocketClient) => {
  // Another tab may have signed in another player, who must not get this player's pushes.
  if (socket.uId === storage.get('uid')) applyOrQueue(frame, socket)
  if (frame.event === 'loginout') void obeySignOut(socket.uId)
}

const loadMissed = () => {
  fetchMissingPictures()
  void getChatList()
  catchUpTalks().catch(() => {})
}

/**
 * Called after each failed attempt to open a WebSocket. Some networks block only WebSockets: then
 * this function loads what would have been pushed.
 */
const loadWithoutWebSocket = async () => {
  const { hasLoaded } = await getChatList()
  if (!hasLoaded) return
  connections.value += 1
  retryMissingPictures()
  catchUpTalks().catch(() => {})
}

/** Account key for which this browser tab runs. Another tab may have signed in another player. */
let shownAccount = ''

/** Connects the signed-in player. Call at the start of the app and after every sign-in. */
export const startSession = () => {
  shownAccount = storage.get('uid')
  if (!shownAccount) return
  connect(receive, loadMissed, loadWithoutWebSocket)
  showUnclaimedPrizes()
}

/**
 * Call before storing a sign-in: the last player may still be signed in, or may have signed out in
 * another tab, which doesn't end the session in this one.
 */
export const endPreviousSession = () => {
  endSession()
  if (!storage.get('uid')) return
  forgetAccount()
  // Store this phone's id again: `forgetAccount` has removed it, but the next player needs it.
  storage.set('deviceId', pushClientId())
}

/**
 * Restarts the app if another tab has signed in another player: otherwise, this tab would show one
 * player's data, but send requests for the other.
 */
const restartForNewAccount = async () => {
  const uId = storage.get('uid')
  if (!shownAccount || !uId || uId === shownAccount) return
  // `onAppShow` and "focus" may both call this function when the player returns: restart once.
  shownAccount = ''
  // Don't reconnect before the restart: the servers send notices only with the first connection of
  // a day, and the restart would discard them.
  $Socket?.close()
  showWaiting('正在切换账号')
  // Without a network, the browser would show its own error page after the restart.
  while ((await networkType()) === 'none') await new Promise((resolve) => setTimeout(resolve, 1000))
  restartApp()
}
onAppShow(restartForNewAccount)
// Windows side by side are always visible, so also check when a window gets the focus.
addEventListener('focus', restartForNewAccount)
