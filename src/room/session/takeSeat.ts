import { $API } from '@/api'
import { toast } from '@/kit'
import { isAccepted } from '@/records'
import { useGame } from '@/store'
import { createStillHereCheck, replyOrStatus } from './replyOrStatus'
import { dropWhileBusy } from './dropWhileBusy'
import type { Room } from './roomContext'

type Polled = Pick<Room, 'refreshStatus'>

const ownSeat = () => {
  const { bolSpectator, gameSelf } = useGame()
  const seat = bolSpectator ? undefined : gameSelf?.userGame?.seqId
  return seat !== undefined && seat >= 0 ? seat : undefined
}

const stand = (room: Polled) =>
  replyOrStatus(
    room,
    $API.game.submitAction({ gId: useGame().gameId, actionType: 'spectatetree' }),
    () => ownSeat() === undefined,
  )
const sit = (room: Polled, seqId: number) =>
  replyOrStatus(
    room,
    $API.game.submitAction({ gId: useGame().gameId, actionType: 'spectatesit', seqId }),
    () => ownSeat() === seqId,
  )

const { run } = dropWhileBusy()

const changeSeat = async (room: Polled, text: string, step: () => Promise<unknown>) => {
  await run(text, step)
  void room.refreshStatus()
}

/** Moves the player from the seat to the spectators. After a refusal, the player stays seated. */
export const standUp = (room: Polled) => changeSeat(room, '正在离开座位', () => stand(room))

/**
 * Takes a free seat before the game. A player who has another seat gives it up first, and normally
 * gets it back if the server refuses the new one.
 */
export const takeSeat = (room: Polled, seat: number) =>
  changeSeat(room, '正在入座', async () => {
    const isHere = createStillHereCheck()
    const own = ownSeat()
    if (own !== undefined) {
      const stood = await stand(room)
      if (!stood) return
      if (!isAccepted(stood)) return toast(stood.error.usermsg || '操作失败')
    }
    const sat = await sit(room, seat)
    if (isAccepted(sat)) return
    if (sat) toast(sat.error.usermsg || '该座位不可用')
    // Ask for the old seat again. If only the reply was lost, the player has the new seat, and
    // keeps it.
    if (own !== undefined && isHere()) await sit(room, own)
  })
