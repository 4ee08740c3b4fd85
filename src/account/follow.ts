import { shallowReactive } from 'vue'
import { $API } from '@/api'
import { toast } from '@/kit'
import { type Id, isAccepted, isSet, type PushNotice, sameId, type SeatUser } from '@/records'
import { useUser } from '@/store'
import { loadProfile } from './profile'

/**
 * For notices about a new follower: whether the player follows that follower back. Missing if the
 * player hasn't changed that since the notice arrived.
 */
const changedFollows = shallowReactive(new WeakMap<PushNotice, boolean>())

export const followsBack = (notice: PushNotice & { type: 1 }) =>
  changedFollows.get(notice) ?? isSet(notice.has_follow)

/** Call after following or unfollowing a player. Updates an open notice about that player. */
export const noteFollow = (tolvaneId: Id, on: boolean) => {
  const notice = useUser().PushNoticeConetnt
  if (notice?.type === 1 && sameId(notice.friend_user_id, tolvaneId)) changedFollows.set(notice, on)
  // The profile contains the number of followed players.
  void loadProfile().catch(() => {})
}

/** Follows a player by public id. Resolves with whether it worked. Shows no message if it fails. */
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

/** Follows a player from the replay of a game. If a reply arrives, shows whether that worked. */
export const followFromReplay = async (yUId: string, tolvaneId: Id): Promise<boolean> => {
  const reply = await $API.game.flaction({ yUId, actionType: 'add' }).catch(() => undefined)
  const followed = isAccepted(reply)
  if (followed) noteFollow(tolvaneId, true)
  if (reply) toast(followed ? '关注成功！' : '关注失败！')
  return followed
}

/** Returns the list with one player marked as followed. */
export const markFollowed = <User extends SeatUser>(
  users: readonly User[],
  tolvaneId: number,
): readonly User[] =>
  users.map((user) =>
    user.userBase.tolvaneId === tolvaneId
      ? { ...user, userFollow: { ...user.userFollow, hasFollow: 1 } }
      : user,
  )
