/*
 * Turns the player on a taken seat into a pick, and a pick into the data for drawing his face.
 */
import type { TakenSeat, UserBase } from '@/records'
import type { SeatPick } from '@/store'

/**
 * The index is -1 without a `seqId`; a `seqId` of 0 is kept.
 */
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
