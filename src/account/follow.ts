import { shallowReactive } from 'vue'
import { $API } from '@/api'
import { toast } from '@/kit'
import { type Id, isAccepted, isSet, type PushNotice, sameId, type SeatUser } from '@/records'
import { useUser } from '@/store'
import { loadProfile } from './profile'

/** What the player has done about a follower since a notice told of him. */
const followedSince = shallowReactive(new WeakMap<PushNotice, boolean>())

export const followsBack = (notice: PushNotice & { type: 1 }) =>
  followedSince.get(notice) ?? isSet(notice.has_follow)

/** Whoever follows somebody, or ends it, tells it here: a notice of him may wait for its page. */
export const noteFollow = (tolvaneId: Id, on: boolean) => {
  const notice = useUser().PushNoticeConetnt
  if (notice?.type === 1 && sameId(notice.friend_user_id, tolvaneId)) followedSince.set(notice, on)
  // The counts come with the profile.
  void loadProfile().catch(() => {})
}

/** Follows a player by his public id; a refusal is silent and leaves the button. */
export const followUser = async (tolvaneId: number): Promise<boolean> => {
  const reply = await $API.game
    .interest({ yUId: tolvaneId, actionType: 'add' })
    .catch(() => undefined)
  const followed = isAccepted(reply)
  if (followed) {
    noteFollow(tolvaneId, true)
    toast('关注成功')
  }
  return followed
}

/** The same from the replay of a game, which tells of a refusal as well. */
export const followFromReplay = async (yUId: string, tolvaneId: Id): Promise<boolean> => {
  const reply = await $API.game.flaction({ yUId, actionType: 'add' }).catch(() => undefined)
  const followed = isAccepted(reply)
  if (followed) noteFollow(tolvaneId, true)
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
