import { $API } from '@/api'
import { toast } from '@/kit'
import { isAccepted, type SeatUser } from '@/records'

/** Follows a player by his public id; a refusal is silent and leaves the button. */
export const followUser = async (tolvaneId: number): Promise<boolean> => {
  const reply = await $API.game
    .interest({ yUId: tolvaneId, actionType: 'add' })
    .catch(() => undefined)
  const followed = isAccepted(reply)
  if (followed) toast('关注成功')
  return followed
}

/** A list of players after one of them was followed. */
export const markFollowed = <User extends SeatUser>(
  users: readonly User[],
  tolvaneId: number,
): readonly User[] =>
  users.map((user) =>
    user.userBase.tolvaneId === tolvaneId
      ? { ...user, userFollow: { ...user.userFollow, hasFollow: 1 } }
      : user,
  )
