import { ref } from 'vue'
import { onUnload, toast, whileWaiting } from '@/kit'
import { type Id, ImCode, isAccepted } from '@/records'
import { tellNoAnswer } from '@/server/request'
import { markRoomAction } from '@/server/roomActions'
import { useGame } from '@/store'
import { nextStatus } from './replyOrStatus'
import { takeKick } from './kick'
import { isLetOut, leaveRoom } from './leaveRoom'
import type { Room } from './roomContext'
import type { RoomSpec } from './roomSpec'

/** Replies without a status, until it is clear that the room does not know him. */
const maxEmptyReplies = 5
/** For so long they tell nothing of a player whom a status has shown in the room. ms */
const emptyRepliesIgnoredFor = 60_000

/**
 * The way out of a room that has to let the player go. He is out with the answer, or as soon as the room
 * does not know him any more; nor does it know whom a copied address led here.
 */
export const useLeaving = (
  room: Pick<Room, 'refreshStatus'> & Pick<RoomSpec<never>, 'emptyRepliesMeanOut'>,
  goHome: () => void,
) => {
  const game = useGame()
  let emptyReplies = 0
  let lastStatusAt = 0
  /** The game that he wants to leave: a status may tell that he has, before the answer or without it. */
  let leavingGameId: Id | undefined
  /** Until the server refuses. */
  const isLeaving = ref(false)
  /** The server has let him go, and he has done nothing since he asked for it. */
  let isOut = () => false

  /** Then an empty reply may only mean that there is nothing new. A clock may have been set back. */
  const mayStillBeHere = () =>
    !!lastStatusAt &&
    !(room.emptyRepliesMeanOut && Math.abs(Date.now() - lastStatusAt) > emptyRepliesIgnoredFor)

  const requestLeave = async () => {
    const reply = await leaveRoom(game.gameId)
    if (!reply) await nextStatus(room)
    return reply
  }

  onUnload(() => (leavingGameId = undefined))

  return {
    isLeaving: () => isLeaving.value,
    isOut: () => isOut(),
    /** Asks the server to let the player go; when it refuses, he stays. */
    async leave() {
      if (isLeaving.value) return
      isLeaving.value = true
      leavingGameId = game.gameId
      const answer = requestLeave()
      const isLastAction = markRoomAction()
      const reply = await whileWaiting('正在离开房间', answer, { blocks: false })
      // Without an answer, a status may have shown that he is out: he is on his way home.
      isLeaving.value = reply ? isLetOut(reply) : leavingGameId === undefined
      if (isAccepted(reply)) isOut = isLastAction
      if (reply && isLeaving.value) return goHome()
      if (reply) leavingGameId = undefined
      if (leavingGameId !== undefined) tellNoAnswer()
    },
    /** A status has shown him in the room. */
    onStatus() {
      emptyReplies = 0
      lastStatusAt = Date.now()
    },
    /** The room does not know him. */
    onEmptyReply() {
      if (leavingGameId !== game.gameId) {
        if (mayStillBeHere() || ++emptyReplies !== maxEmptyReplies) return
        if (lastStatusAt) return takeKick(ImCode.offlineTooLong)
        toast('你不在该房间')
      }
      leavingGameId = undefined
      goHome()
    },
  }
}
