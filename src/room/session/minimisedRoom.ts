import { effectScope, type EffectScope, onScopeDispose, watch } from 'vue'
import { keepAwake, toast, useShown } from '@/kit'
import { type Id, type ImReply, sameId } from '@/records'
import { type HangingRoom, useGame } from '@/store'
import { startPoll, stopPolls } from '@/server/poll'
import { tellNoAnswer } from '@/server/request'
import { leaveVoice } from '@/room/voice/channel'
import { closeWhenAway } from '@/room/voice/closeWhenAway'
import type { RoomVoice } from '@/room/voice/useRoomVoice'
import { nextStatus } from './replyOrStatus'
import { clearAllStatus } from './clearAllStatus'
import { kickTexts, takeKick } from './kick'
import { isLetOut, leaveRoom } from './leaveRoom'
import { isEmptyReply } from './newStatus'
import type { Ask } from './roomSpec'

const pollEvery = 2000

/**
 * May the player enter this room without leaving the minimised one? That one may have
 * gone on to its next game meanwhile.
 */
export const checkLevitatedSphere = ({ gId, zId }: { gId?: Id; zId?: Id }) => {
  const { myInitLevitatedSphere, hangingRoom } = useGame()
  return (
    !myInitLevitatedSphere ||
    `${gId}` === `${hangingRoom.gId}` ||
    (!!zId && `${zId}` === `${hangingRoom.zId}`)
  )
}

/** Takes the bubble away; the room itself may still go on. */
export const removeRoomBubble = () => {
  const game = useGame()
  game.myInitLevitatedSphere?.hide()
  game.setMyInitLevitatedSphere(null)
  game.setHangRoomBool(false)
  game.setHangingRoom({})
}

/** Does what a room page does for the player, while there is none. */
let caretaker: EffectScope | undefined
/** Asks the minimised room for its state in one of its games. */
let ask: (gameId: Id) => Promise<unknown>
/** Number of minimised rooms that have ended: tells whether a reply is still about the current one. */
let ended = 0

/** A room page is open again, or the player is in no room any more. */
export const stopMinimisedRoom = () => {
  ended += 1
  caretaker?.stop()
  stopPolls()
  removeRoomBubble()
}

/** A room goes on without its page. */
export const isRoomMinimised = () => !!caretaker?.active

/** The player sits in this room, which goes on without its page. The bubble may come later. */
export const isSeatHeld = (zId: Id) => {
  const { bolSpectator, hangingRoom, roomId } = useGame()
  return !bolSpectator && sameId(isRoomMinimised() ? roomId : (hangingRoom.zId ?? ''), zId)
}

/** The player is in no room any more, though no page closes. */
export const closeMinimisedRoom = () => {
  stopMinimisedRoom()
  clearAllStatus()
  keepAwake(false)
  void leaveVoice()
}

/** What this phone knows of the minimised room. */
export const minimisedRoomInfo = (): HangingRoom => {
  const { storyPlayer, gameId: gId, roomId: zId } = useGame()
  const { portraitUrl: logo = '', nickName: title = '' } = storyPlayer?.userBase ?? {}
  return { logo, title, gId, zId }
}

/** Nobody joins the next game from here, though it alone tells who has lost his seat in it. */
const nextGame = () => {
  const { newGameId, gameId } = useGame()
  return sameId(newGameId, gameId) ? '' : newGameId
}

/**
 * The open room goes on without its page: the player stays in it and hears it. The home tab shows
 * the bubble; what a spectator watches only this phone knows.
 */
export const minimiseRoom = (askStatus: Ask<unknown>) => {
  const game = useGame()
  game.setHangRoomBool(true)
  game.setLoadBool(false)
  if (game.bolSpectator) game.setHangingRoom(minimisedRoomInfo())
  ask = (gameId) => askStatus({ gameId, lastMId: 0 })
  caretaker?.stop()
  caretaker = effectScope(true)
  caretaker.run(() => {
    watch(
      () => game.bolKickOut,
      (kick) => {
        if (!kick) return
        toast(kickTexts[kick])
        closeMinimisedRoom()
      },
    )
    // Not before: in a tab that nobody sees, a poll that gets no answers falls asleep.
    watch(
      nextGame,
      (gId, _, onCleanup) => {
        if (!gId) return
        const poll = startPoll({
          every: pollEvery,
          subject: () => gId,
          ask,
          take: (reply) => takeKick((reply as ImReply).code),
        })
        onCleanup(poll.stop)
      },
      { immediate: true },
    )
  })
}

/**
 * The server names no game of the player. When the minimised room doesn't know him either, he has lost his
 * seat: nobody may hear him there.
 */
export const checkMinimisedRoom = async () => {
  const own = ended
  const reply = await ask(nextGame() || useGame().gameId).catch(() => undefined)
  if (!reply || own !== ended) return
  takeKick((reply as ImReply).code)
  if (!isEmptyReply(reply)) return
  toast('您已离开房间')
  closeMinimisedRoom()
}

/**
 * The page of the minimised room closes: who spoke is heard until he may not speak, the bubble goes, or the
 * app has been in the background for as long as the page would bear it.
 */
export const keepVoice = (voice: RoomVoice, closeMicrophoneAfter?: number) => {
  const end = voice.keepChannel()
  caretaker?.run(() => {
    onScopeDispose(end)
    if (closeMicrophoneAfter) closeWhenAway(voice.close, closeMicrophoneAfter)
    const isShown = useShown()
    const renew = () => isShown.value && voice.renew()
    watch(isShown, renew)
    // Another microphone may be there, once the headset is unplugged.
    const stopListening = useGame().engine?.addListener('MicrophoneLost', renew)
    if (stopListening) onScopeDispose(stopListening)
  })
}

/** Leaves the room in the bubble and its voice channel; false when the player is still in it. */
export const leaveMinimisedRoom = async () => {
  const own = ended
  const reply = await leaveRoom(useGame().hangingRoom.gId ?? '')
  if (!reply) {
    const wasMinimised = isRoomMinimised()
    // The server may have let him go all the same: then the room does not know him any more.
    if (wasMinimised) await nextStatus({ refreshStatus: checkMinimisedRoom })
    if (wasMinimised && !useGame().inGame) return true
    // Whoever has opened a room page meanwhile waits for nothing.
    return own === ended && tellNoAnswer()
  }
  if (!isLetOut(reply)) {
    toast(reply.error.errmsg)
    return false
  }
  // Whoever has opened a room page meanwhile goes on there.
  if (own === ended) closeMinimisedRoom()
  return true
}
