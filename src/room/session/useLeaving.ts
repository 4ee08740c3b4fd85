import { ref } from 'vue'
import { onUnload, toast, whileWaiting } from '@/kit'
import { type Id, ImCode, isAccepted } from '@/records'
import { toastNoReply } from '@/server/request'
import { createLastActionCheck } from '@/server/roomActions'
import { useGame } from '@/store'
import { nextStatus } from './replyOrStatus'
import { storeIfRemoved } from './kick'
import { isLetOut, leaveRoom } from './leaveRoom'
import type { Room } from './roomContext'
import type { RoomSpec } from './roomSpec'

/** Number of replies without a status after which the player counts as not in the room. */
const maxEmptyReplies = 5
/** Time after a status in which empty replies are ignored, in ms. See `emptyRepliesMeanOut`. */
const statusTrustedFor = 60_000

/**
 * Lets the player leave a room. The home tab opens when the server agrees, or when replies show
 * that the player isn't in the room, e.g. because a copied address was opened.
 */
export const useLeaving = (
  room: Pick<Room, 'refreshStatus'> & Pick<RoomSpec<never>, 'emptyRepliesMeanOut'>,
  goHome: () => void,
) => {
  const game = useGame()
  let emptyReplies = 0
  let lastStatusAt = 0
  /** Game that the player asked to leave. An empty status then means that the player is out. */
  let leavingGameId: Id | undefined
  /**
   * Whether the player is leaving or has left. False again if a running game prevents that, or if
   * no reply shows whether the player is out.
   */
  const isLeaving = ref(false)
  /** Whether the server has let the player leave, and the player hasn't entered a room again. */
  let isOut = () => false

  /**
   * Whether the player may still be in the room although replies are empty. `Math.abs`: the clock
   * may have been set back.
   */
  const mayStillBeHere = () =>
    !!lastStatusAt &&
    !(room.emptyRepliesMeanOut && Math.abs(Date.now() - lastStatusAt) > statusTrustedFor)

  const requestLeave = async () => {
    const reply = await leaveRoom(game.gameId)
    if (!reply) await nextStatus(room)
    return reply
  }

  onUnload(() => (leavingGameId = undefined))

  return {
    isLeaving: () => isLeaving.value,
    isOut: () => isOut(),
    /** Asks the server to let the player leave. A player in a running game has to stay. */
    async leave() {
      if (isLeaving.value) return
      isLeaving.value = true
      leavingGameId = game.gameId
      const answer = requestLeave()
      const isLastAction = createLastActionCheck()
      const reply = await whileWaiting('正在离开房间', answer, { blocks: false })
      // An empty status may have shown that the player is out: then `leavingGameId` is undefined.
      isLeaving.value = reply ? isLetOut(reply) : leavingGameId === undefined
      if (isAccepted(reply)) isOut = isLastAction
      if (reply && isLeaving.value) return goHome()
      if (reply) leavingGameId = undefined
      if (leavingGameId !== undefined) toastNoReply()
    },
    /** Call when a status has shown the player in the room. */
    onStatus() {
      emptyReplies = 0
      lastStatusAt = Date.now()
    },
    /** Call when a reply has no status: the player may not be in the room. */
    onEmptyReply() {
      if (leavingGameId !== game.gameId) {
        if (mayStillBeHere() || ++emptyReplies !== maxEmptyReplies) return
        if (lastStatusAt) return storeIfRemoved(ImCode.offlineTooLong)
        toast('你不在该房间')
      }
      leavingGameId = undefined
      goHome()
    },
  }
}
