/*
 * Looks up a seat's player; gives nothing for an unknown or empty seat.
 */
import type { SeatList } from '@/records'
import type { SeatPick } from '@/store'
import { toSeatPick } from '@/room/frame/seatPick'

/** The player on a seat as a pick. */
export const pickAt = ({ user }: SeatList, seqId: unknown): SeatPick | undefined => {
  // `Number('')` and `Number(null)` are 0, which would pick seat 0.
  if (seqId === undefined || seqId === null || seqId === '') return
  const seat = user.find((one) => one.userGame?.seqId === Number(seqId))
  return seat?.isEmpty === 0 ? toSeatPick(seat) : undefined
}
