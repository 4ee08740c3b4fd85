import { watch } from 'vue'
import { ownProfile } from '@/account/profile'
import { fetchMissingPictures, onAppShow, storage } from '@/kit'
import type { PushFrame } from '@/records'
import { catchUpTalks } from '@/room/storyteller/talks/talks'
import { useGame } from '@/store'
import { getChatList } from '@/chat/chatList'
import { connect, connections, type WebSocketClient } from '@/server/webSocket'
import { applyPush } from './pushes'
import { obeySignOut } from './signOut'

/**
 * Pushes that came before the own profile, which they need, each with the account that they were for.
 * Notices and prizes come only once.
 */
const early: { readonly uId: string; readonly apply: () => void }[] = []
watch(ownProfile, (profile) => {
  if (!profile) return
  useGame().keepMedalsOf(profile.userBase.tolvaneId)
  early.splice(0).forEach(({ uId, apply }) => uId === storage.get('uid') && apply())
})

onAppShow(fetchMissingPictures)
watch(connections, fetchMissingPictures)

const receive = (frame: PushFrame, socket: WebSocketClient) => {
  if (ownProfile()) applyPush(frame, socket)
  // A later heartbeat tells the same again.
  else if (frame.event !== 'heartbeat')
    early.push({ uId: storage.get('uid'), apply: () => applyPush(frame, socket) })
  if (frame.event === 'loginout') void obeySignOut(socket.uId)
}

const catchUp = () => {
  void getChatList()
  catchUpTalks().catch(() => {})
}

/** Connects the signed-in player: at the start of the app and after every sign-in. */
export const startSession = () => {
  if (storage.get('uid')) connect(receive, catchUp)
}
