import { type GameState, ImCode, type ImReply, type RoomStatus } from '@/records'
import { useGame } from '@/store'
import { takeKick } from './kick'

/** Polls, pushes and single requests run side by side: an old status must not undo a newer one. */
export const isOutdated = ({ gId, serverTime }: GameState) => {
  const game = useGame()
  const { newestStatus } = game
  // Whole seconds: of two equal ones the later reply counts.
  if (newestStatus.gId === gId && serverTime < newestStatus.serverTime) return true
  game.setNewestStatus({ gId, serverTime })
  return false
}

/** The status in a reply, when it is news. That the player was removed counts in any case. */
export const newStatus = <Status extends RoomStatus>({
  code,
  data,
}: Pick<ImReply<Status>, 'code' | 'data'>) => {
  takeKick(code)
  if (code === ImCode.ok && data && data !== 'ping' && !isOutdated(data.game)) return data
}
