import { effectScope, type EffectScope, onScopeDispose, watch } from 'vue'
import { keepAwake, toast, useShown } from '@/kit'
import { ApiErrno, type Id, isAccepted } from '@/records'
import { useGame } from '@/store'
import { stopPolls } from '@/server/poll'
import { tellNoAnswer } from '@/server/request'
import { leaveVoice } from '@/room/voice/channel'
import { closeWhenAway } from '@/room/voice/closeWhenAway'
import type { RoomVoice } from '@/room/voice/useRoomVoice'
import { clearAllStatus } from './clearAllStatus'
import { kickTexts } from './kick'
import { leaveRoom } from './leaveRoom'

/**
 * May the player enter this room without leaving the one that hangs in the bubble? That one may have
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
export const dropHungRoom = () => {
  const game = useGame()
  game.myInitLevitatedSphere?.hide()
  game.setMyInitLevitatedSphere(null)
  game.setHangRoomBool(false)
  game.setHangingRoom({})
}

/** Does what a room page does for the player, while there is none. */
let caretaker: EffectScope | undefined
/** Tells apart the rooms that hang one after another. */
let ended = 0

/** A room page is open again, or the player is in no room any more. */
export const endHanging = () => {
  ended += 1
  caretaker?.stop()
  stopPolls()
  dropHungRoom()
}

/** The player is in no room any more, though no page closes. */
export const closeHungRoom = () => {
  endHanging()
  clearAllStatus()
  keepAwake(false)
  void leaveVoice()
}

/**
 * The open room goes on without its page: the player stays in it and hears it. The home tab shows
 * the bubble; what a spectator watches only this phone knows.
 */
export const hangRoom = () => {
  const game = useGame()
  const { storyPlayer, gameId: gId, roomId: zId } = game
  game.setHangRoomBool(true)
  game.setLoadBool(false)
  if (game.bolSpectator) {
    const { portraitUrl: logo = '', nickName: title = '' } = storyPlayer?.userBase ?? {}
    game.setHangingRoom({ logo, title, gId, zId })
  }
  caretaker?.stop()
  caretaker = effectScope(true)
  caretaker.run(() =>
    watch(
      () => game.bolKickOut,
      (kick) => {
        if (!kick) return
        toast(kickTexts[kick])
        closeHungRoom()
      },
    ),
  )
}

/**
 * The page of the hung room closes: who spoke is heard until he may not speak, the bubble goes, or the
 * app has been in the background for as long as the page would bear it.
 */
export const keepVoice = (voice: RoomVoice, closeMicrophoneAfter?: number) => {
  const end = voice.keepChannel()
  caretaker?.run(() => {
    onScopeDispose(end)
    if (closeMicrophoneAfter) closeWhenAway(voice.close, closeMicrophoneAfter)
    watch(useShown(), (isShown) => isShown && voice.renew())
  })
}

/** Leaves the room in the bubble and its voice channel; false when the player is still in it. */
export const leaveHungRoom = async () => {
  const own = ended
  const reply = await leaveRoom(useGame().hangingRoom.gId ?? '')
  if (!reply) return tellNoAnswer()
  if (reply.error.errno === ApiErrno.gameRunning) toast(reply.error.errmsg)
  if (!isAccepted(reply)) return false
  // Whoever has opened a room page meanwhile goes on there.
  if (own === ended) closeHungRoom()
  return true
}
