import type { UserRecord } from '../src/records'
import { accountOf } from './accounts'
import { countAction } from './progress'
import { byTolvaneId, type Player, players, publicRecord, Refusal } from './world'

/** Finds a player by public number or by `yUId`. Throws a refusal if there is none. */
export function otherPlayer(id = ''): Player {
  const player =
    byTolvaneId(id) ?? [...players.values()].find(({ record }) => record.userBase.yUId === id)
  if (!player) throw new Refusal(500, '用户不存在')
  return player
}

export const follows = (one: Player, other: Player): 0 | 1 =>
  accountOf(one).follows.has(other) ? 1 : 0

/** Returns the record of `player` as `viewer` may see it, and whether the two follow each other. */
export const seenBy = (viewer: Player, player: Player): UserRecord => {
  const record = publicRecord(player)
  const [hasFollow, hasFollowed] = [follows(viewer, player), follows(player, viewer)]
  return { ...record, userFollow: { ...record.userFollow, hasFollow, hasFollowed } }
}

/** Makes `player` follow or unfollow `other`. Returns false if nothing changes. */
export function changeFollow(player: Player, other: Player, on: boolean): boolean {
  const { follows, everFollowed } = accountOf(player)
  if (follows.has(other) === on) return false
  if (player === other) throw new Refusal(500, '不能关注自己')
  if (on) {
    follows.add(other)
    if (!everFollowed.has(other)) countAction(player, 'follow')
    everFollowed.add(other)
  } else follows.delete(other)
  player.record.userFollow.followNum = follows.size
  other.record.userFollow.fansNum += on ? 1 : -1
  return true
}
