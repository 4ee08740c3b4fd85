import { watch } from 'vue'
import { $API } from '@/api'
import { pageStack, redirectTo, toast, withQuery } from '@/kit'
import { type Id, isAccepted, type RoomPoolOffer, sameId, type Zroom } from '@/records'
import { roomPage } from '@/room/entry/roomKinds'
import { retry } from '@/server/once'
import { newRequestId, tellNoAnswer } from '@/server/request'
import { markRoomAction } from '@/server/roomActions'
import { useGame } from '@/store'
import { useLatest } from '@/utils/useLatest'

/** The page's way into another room of its own kind. */
export type MoveTo = (room: { gId: Id; zId: Id }) => void

/** Spectators can have the server look for a room that is about to start. */
export const useRoomPool = () => {
  const game = useGame()
  const tell = (type: 1 | 2) =>
    void $API.game.gameBSpell({ zId: game.roomId, type }).catch(() => {})
  return {
    start() {
      game.setShareHousePeople(true)
      tell(1)
    },
    stop() {
      game.setShareHousePeople(false)
      tell(2)
    },
  }
}

const findRoom = async ({ zRoomId = 0 }: RoomPoolOffer): Promise<Zroom | undefined> =>
  (await $API.game.roomAction({ zId: zRoomId, actionType: 'search' })).zroom

type Step = Parameters<typeof $API.game.submitAction>[0]

/**
 * Asks until there is an answer: without one nobody knows in which of the two rooms he is, and the
 * server tells nothing of the other. Whatever he does meanwhile counts more.
 */
const settle = (step: Step, isHere: () => boolean) => {
  const asked = { ...step, requestId: newRequestId() }
  let isLast = () => true
  const send = () => {
    const answer = $API.game.submitAction(asked)
    isLast = markRoomAction()
    return answer
  }
  const isWanted = () => isHere() && isLast()
  const untilAnswered = { tries: Infinity, isWanted, onLoss: tellNoAnswer }
  return retry(send, untilAnswered).catch(() => undefined)
}

const entryInto = ({ gId, zId, zType }: Zroom): Step => {
  const isStory = Number(zType) === 2
  const where = Number(gId) ? { gId } : { zId }
  const byName = Number(gId) ? 'join' : 'joinroom'
  return { actionType: isStory ? 'ostraveljoin' : byName, ...where }
}

/** Takes the spectator out of the open room into the one that he was offered. */
export const usePoolJoin = (moveTo: MoveTo) => {
  const game = useGame()
  const pool = useRoomPool()
  const dropEarlier = useLatest(() => game.gameId)

  // Whoever has found a seat here looks no further.
  watch(
    () => game.bolSpectator,
    (watches) => !watches && game.isShareHouse && pool.stop(),
  )

  const leave = (actionType: 'leave' | 'spectateout', gId: Id) =>
    void $API.game.submitAction({ actionType, gId }).catch(() => {})

  return async (offer: RoomPoolOffer) => {
    const left = game.gameId
    const isWanted = dropEarlier()
    const room = await findRoom(offer).catch(() => null)
    if (!isWanted()) return
    if (room === null) return void tellNoAnswer()
    const reply = room && (await settle(entryInto(room), isWanted))
    const gId = reply?.gId || room?.gId || ''
    // Nobody must sit in a room that he doesn't see, and without an answer he may.
    if (!isWanted() || (room && !reply))
      return void (gId && !sameId(gId, game.gameId) && leave('leave', gId))
    if (!isAccepted(reply) || !room) {
      pool.stop()
      void settle({ actionType: 'spectate', gId: left }, isWanted)
      return toast(reply?.error.usermsg || '加入房间失败')
    }
    const page = roomPage(room)
    // A page that closes leaves its room by itself.
    if (pageStack().at(-1) !== page.slice(1))
      return void redirectTo(withQuery(page, { gId, zId: room.zId }))
    leave('spectateout', left)
    moveTo({ gId, zId: room.zId })
  }
}
