import type { SeatList, TakenSeat, UserBase } from '@/records'
import type { SeatPick } from '@/store'

export const toSeatPick = ({ userBase, userGame }: TakenSeat): SeatPick => ({
  index: userGame?.seqId ?? -1,
  avat: userBase.cdnPortraitUrl,
  border: userBase.equipAvatarFrame,
  id: userBase.tolvaneId,
})

/** Returns the data that `SeatFace` needs to show a picked seat. */
export const pickedUser = ({ avat, border }: SeatPick): Partial<UserBase> => ({
  cdnPortraitUrl: avat,
  equipAvatarFrame: border,
})

/** Returns the player on a seat as a `SeatPick`; undefined if the seat is free. */
export const pickAt = (
  { user }: SeatList,
  seqId: number | '' | undefined,
): SeatPick | undefined => {
  if (seqId === undefined) return
  const seat = user.find((one) => one.userGame?.seqId === seqId)
  return seat?.isEmpty === 0 ? toSeatPick(seat) : undefined
}
