import type { SeatUser } from '@/records'
import { useGame } from '@/store'

/** Returns how loud the player on a seat is speaking; 0 if the seat is free. */
export const seatVolume = (seat: SeatUser | null | undefined) => {
  if (!seat || seat.isEmpty === 1) return 0
  const game = useGame()
  if (seat.isSelf === 1) return game.volumeSelf.self
  return game.volumeObj[seat.userBase.tolvaneId] ?? 0
}
