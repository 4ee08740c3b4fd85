import { watch } from 'vue'
import { $API } from '@/api'
import { pageStack, redirectTo, toast, withQuery } from '@/kit'
import { type Id, isAccepted, type RoomPoolOffer, sameId, type Zroom } from '@/records'
import { roomPage } from '@/room/entry/roomKinds'
import { useRoomPool } from '@/room/session/useRoomPool'
import { retry } from '@/server/once'
import { newRequestId, toastNoReply } from '@/server/request'
import { createLastActionCheck } from '@/server/roomActions'
import { useGame } from '@/store'
import { useLatest } from '@/utils/useLatest'

/** Shows another room of the same type on the open page. */
export type MoveTo = (room: { gId: Id; zId: Id }) => void

const findRoom = async ({ zRoomId = 0 }: RoomPoolOffer): Promise<Zroom | undefined> =>
  (await $API.game.roomAction({ zId: zRoomId, actionType: 'search' })).zroom

type Step = Parameters<typeof $API.game.submitAction>[0]

/**
 * Sends a request to enter or watch a room until a reply arrives: without a reply, it is unknown in
 * which room the player is. Stops if the player joins, switches or leaves a room in the meantime,
 * or leaves the page.
 */
const retryUntilReplied = (step: Step, isHere: () => boolean) => {
  const stepWithId = { ...step, requestId: newRequestId() }
  let isLast = () => true
  const send = () => {
    const reply = $API.game.submitAction(stepWithId)
    isLast = createLastActionCheck()
    return reply
  }
  const isWanted = () => isHere() && isLast()
  const untilReplied = { tries: Infinity, isWanted, onLoss: toastNoReply }
  return retry(send, untilReplied).catch(() => undefined)
}

const entryInto = ({ gId, zId, zType }: Zroom): Step => {
  const isStory = Number(zType) === 2
  const where = Number(gId) ? { gId } : { zId }
  const byName = Number(gId) ? 'join' : 'joinroom'
  return { actionType: isStory ? 'ostraveljoin' : byName, ...where }
}

/** Returns a function that moves the spectator from the open room to the offered one. */
export const usePoolJoin = (moveTo: MoveTo) => {
  const game = useGame()
  const pool = useRoomPool()
  const markLatest = useLatest(() => game.gameId)

  // Stop the search when the spectator has taken a seat in this room.
  watch(
    () => game.bolSpectator,
    (watches) => !watches && game.isShareHouse && pool.stop(),
  )

  const leave = (actionType: 'leave' | 'spectateout', gId: Id) =>
    void $API.game.submitAction({ actionType, gId }).catch(() => {})

  return async (offer: RoomPoolOffer) => {
    const left = game.gameId
    const isWanted = markLatest()
    const room = await findRoom(offer).catch(() => null)
    if (!isWanted()) return
    if (room === null) return void toastNoReply()
    const reply = room && (await retryUntilReplied(entryInto(room), isWanted))
    const gId = reply?.gId || room?.gId || ''
    // Entering was cancelled, but the server may already have let the player into the other room:
    // leave that room.
    if (!isWanted() || (room && !reply))
      return void (gId && !sameId(gId, game.gameId) && leave('leave', gId))
    if (!isAccepted(reply) || !room) {
      pool.stop()
      void retryUntilReplied({ actionType: 'spectate', gId: left }, isWanted)
      return toast(reply?.error.usermsg || '加入房间失败')
    }
    const page = roomPage(room)
    // If the other room needs another page, open that page. The current page leaves the old room
    // when it closes.
    if (pageStack().at(-1) !== page.slice(1))
      return void redirectTo(withQuery(page, { gId, zId: room.zId }))
    leave('spectateout', left)
    moveTo({ gId, zId: room.zId })
  }
}
