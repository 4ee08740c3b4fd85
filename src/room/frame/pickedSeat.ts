import type { SeatList, TakenSeat, UserBase } from '@/records'
import type { SeatPick } from '@/store'

export const toSeatPick = ({ userBase, userGame }: TakenSeat): SeatPick => ({
  index: userGame?.seqId ?? -1,
  avat: userBase.cdnPortraitUrl,
  border: userBase.equipAvatarFrame,
  id: userBase.tolvaneId,
})

/** What `SeatFace` needs to draw a pick. */
export const pickedUser = ({ avat, border }: SeatPick): Partial<UserBase> => ({
  cdnPortraitUrl: avat,
  equipAvatarFrame: border,
})

/** The player on a seat as a pick. */
export const pickAt = (
  { user }: SeatList,
  seqId: number | '' | undefined,
): SeatPick | undefined => {
  if (seqId === undefined) return
  const seat = user.find((one) => one.userGame?.seqId === seqId)
  return seat?.isEmpty === 0 ? toSeatPick(seat) : undefined
}
