import type { SeatUser } from '@/records'
import { useGame } from '@/store'

/** How loud the one on a seat speaks now; 0 on a free seat. */
export const seatVolume = (seat: SeatUser | null | undefined) => {
  if (!seat || seat.isEmpty === 1) return 0
  const game = useGame()
  if (seat.isSelf === 1) return game.volumeSelf.self
  return game.volumeObj[seat.userBase.tolvaneId] ?? 0
}
