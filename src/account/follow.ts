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

/** The same from the replay of a game, which tells of a refusal as well. */
export const followFromReplay = async (yUId: string): Promise<boolean> => {
  const reply = await $API.game.flaction({ yUId, actionType: 'add' }).catch(() => undefined)
  const followed = isAccepted(reply)
  if (reply) toast(followed ? '关注成功！' : '关注失败！')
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
