import { effectScope, type EffectScope, onScopeDispose, watch } from 'vue'
import { keepAwake, toast, useShown } from '@/kit'
import { type Id, type ImReply, sameId } from '@/records'
import { type HangingRoom, useGame } from '@/store'
import { startPoll, stopPolls } from '@/server/poll'
import { toastNoReply } from '@/server/request'
import { leaveVoice } from '@/room/voice/channel'
import { closeWhenAway } from '@/room/voice/closeWhenAway'
import type { RoomVoice } from '@/room/voice/useRoomVoice'
import { nextStatus } from './replyOrStatus'
import { clearAllStatus } from './clearAllStatus'
import { kickTexts, storeIfRemoved } from './kick'
import { isLetOut, leaveRoom } from './leaveRoom'
import { isEmptyReply } from './newStatus'
import type { Ask } from './roomSpec'

const pollEvery = 2000

/**
 * Whether the player can enter this room without leaving a minimised room. Also compares the
 * numbers of the rooms, because the minimised room may have gone on to its next game.
 */
export const checkLevitatedSphere = ({ gId, zId }: { gId?: Id; zId?: Id }) => {
  const { myInitLevitatedSphere, hangingRoom } = useGame()
  return (
    !myInitLevitatedSphere ||
    `${gId}` === `${hangingRoom.gId}` ||
    (!!zId && `${zId}` === `${hangingRoom.zId}`)
  )
}

/** Removes the bubble of the minimised room. The player may still be in that room. */
export const removeRoomBubble = () => {
  const game = useGame()
  game.myInitLevitatedSphere?.hide()
  game.setMyInitLevitatedSphere(null)
  game.setHangRoomBool(false)
  game.setHangingRoom({})
}

/** Watchers that do the work of the room page while the room is minimised. */
let minimisedScope: EffectScope | undefined
/** Requests the status of a game in the minimised room. */
let ask: (gameId: Id) => Promise<unknown>
/** Grows when a room page opens or a minimised room closes: older requests are then outdated. */
let roomChanges = 0

/**
 * Stops the polls and watchers of a minimised room, and removes its bubble. Call when a room page
 * opens, or when the player is no longer in any room.
 */
export const stopBackgroundWork = () => {
  roomChanges += 1
  minimisedScope?.stop()
  stopPolls()
  removeRoomBubble()
}

/** Whether the player's room is minimised: its polls run although its page is closed. */
export const isRoomMinimised = () => !!minimisedScope?.active

/** Whether this room is minimised, with or without a bubble, and the player has a seat there. */
export const isSeatHeld = (zId: Id) => {
  const { bolSpectator, hangingRoom, roomId } = useGame()
  return !bolSpectator && sameId(isRoomMinimised() ? roomId : (hangingRoom.zId ?? ''), zId)
}

/** Call when the player has left the minimised room, was removed from it, or signs out. */
export const closeMinimisedRoom = () => {
  stopBackgroundWork()
  clearAllStatus()
  keepAwake(false)
  void leaveVoice()
}

/** Returns the portrait, title and ids of the minimised room, for its bubble. */
export const minimisedRoomInfo = (): HangingRoom => {
  const { storyPlayer, gameId: gId, roomId: zId } = useGame()
  const { portraitUrl: logo = '', nickName: title = '' } = storyPlayer?.userBase ?? {}
  return { logo, title, gId, zId }
}

/**
 * Returns the id of the room's next game; "" if there is none. A minimised room doesn't join that
 * game, but polls its status: only that shows whether the player has lost the seat.
 */
const nextGameId = () => {
  const { newGameId, gameId } = useGame()
  return sameId(newGameId, gameId) ? '' : newGameId
}

/**
 * Minimises the open room: the player stays in it and hears it, and the home tab shows its bubble.
 * For spectators, stores the room's data: the server doesn't say which room a spectator watches.
 */
export const minimiseRoom = (askStatus: Ask<unknown>) => {
  const game = useGame()
  game.setHangRoomBool(true)
  game.setLoadBool(false)
  if (game.bolSpectator) game.setHangingRoom(minimisedRoomInfo())
  ask = (gameId) => askStatus({ gameId, lastMId: 0 })
  minimisedScope?.stop()
  minimisedScope = effectScope(true)
  minimisedScope.run(() => {
    watch(
      () => game.bolKickOut,
      (kick) => {
        if (!kick) return
        toast(kickTexts[kick])
        closeMinimisedRoom()
      },
    )
    // Start the poll only when there is a next game. An idle poll would notice that game late: in a
    // hidden tab, browsers may run its timer only once a minute.
    watch(
      nextGameId,
      (gId, _, onCleanup) => {
        if (!gId) return
        const poll = startPoll({
          every: pollEvery,
          subject: () => gId,
          ask,
          take: (reply) => storeIfRemoved((reply as ImReply).code),
        })
        onCleanup(poll.stop)
      },
      { immediate: true },
    )
  })
}

/**
 * Call when the player may have lost the seat in the minimised room, e.g. because the server says
 * that the player is in no game. If the room's status is empty, closes the room, so that nobody
 * hears the player.
 */
export const checkMinimisedRoom = async () => {
  const changesBefore = roomChanges
  const reply = await ask(nextGameId() || useGame().gameId).catch(() => undefined)
  if (!reply || changesBefore !== roomChanges) return
  storeIfRemoved((reply as ImReply).code)
  if (!isEmptyReply(reply)) return
  toast('您已离开房间')
  closeMinimisedRoom()
}

/**
 * Call when the page of a minimised room closes: the player stays in the voice channel. An open
 * microphone then closes when the player may no longer speak, leaves or reopens the room, is
 * removed from it, or is away for `closeMicrophoneAfter` ms.
 */
export const keepVoice = (voice: RoomVoice, closeMicrophoneAfter?: number) => {
  const end = voice.keepChannel()
  minimisedScope?.run(() => {
    onScopeDispose(end)
    if (closeMicrophoneAfter) closeWhenAway(voice.close, closeMicrophoneAfter)
    const isShown = useShown()
    const renew = () => isShown.value && voice.renew()
    watch(isShown, renew)
    // If a headset was unplugged, the phone may have another microphone: open that one.
    const stopListening = useGame().engine?.addListener('MicrophoneLost', renew)
    if (stopListening) onScopeDispose(stopListening)
  })
}

/** Leaves the minimised room and its voice channel; false if the player may still be in it. */
export const leaveMinimisedRoom = async () => {
  const changesBefore = roomChanges
  const reply = await leaveRoom(useGame().hangingRoom.gId ?? '')
  if (!reply) {
    const wasMinimised = isRoomMinimised()
    // The player may be out although the reply was lost: then the room's status is empty.
    if (wasMinimised) await nextStatus({ refreshStatus: checkMinimisedRoom })
    if (wasMinimised && !useGame().inGame) return true
    // If the player opened a room page while the request was pending, don't report the lost reply.
    return changesBefore === roomChanges && toastNoReply()
  }
  if (!isLetOut(reply)) {
    toast(reply.error.errmsg)
    return false
  }
  // If the player opened a room page while the request was pending, keep that room open.
  if (changesBefore === roomChanges) closeMinimisedRoom()
  return true
}
