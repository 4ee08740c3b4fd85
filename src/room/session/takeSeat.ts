import { $API } from '@/api'
import { toast } from '@/kit'
import { isAccepted } from '@/records'
import { tellNoAnswer } from '@/server/request'
import { useGame } from '@/store'

const ask = (actionType: 'spectatetree' | 'spectatesit', seqId?: number) =>
  $API.game
    .submitAction({ gId: useGame().gameId, actionType, ...(seqId !== undefined && { seqId }) })
    .catch(() => undefined)

/** From the own seat to the spectators; a refusal shows in the next status. */
export const standUp = async () => void ((await ask('spectatetree')) ?? tellNoAnswer())

let isMoving = false

/**
 * Takes a free seat before the game: a spectator sits down, a player changes his seat. Whoever finds
 * it taken gets his own back. The seats show with the next status.
 */
export const takeSeat = async (seat: number) => {
  if (isMoving) return
  isMoving = true
  try {
    const { bolSpectator, gameSelf } = useGame()
    const own = bolSpectator ? undefined : gameSelf?.userGame?.seqId
    const isSeated = own !== undefined && own >= 0
    if (isSeated) {
      const stood = await ask('spectatetree')
      if (!stood) return void tellNoAnswer()
      if (!isAccepted(stood)) return toast(stood.error.usermsg || '操作失败')
    }
    const sat = await ask('spectatesit', seat)
    if (!sat) tellNoAnswer()
    else if (!isAccepted(sat)) toast(sat.error.usermsg || '该座位不可用')
    else return
    // The server keeps a seat that he has after all.
    if (isSeated) await ask('spectatesit', own)
  } finally {
    isMoving = false
  }
}
