import type { PushNotice } from '../src/records'
import { accountOf } from './accounts'
import { after } from './clock'
import { changeFollow } from './people'
import { push } from './sockets'
import { type Player, rooms } from './world'

const followsAfter = 4000
const invitesAfter = 30_000

/** A banner on the player's phone, unless he has blocked whom it tells of. */
function tell(player: Player, from: Player, content: PushNotice): void {
  if (!accountOf(player).blocked.has(from)) push(player, { event: 'PushNotice', content })
}

export function tellFollow(player: Player, follower: Player): void {
  const { tolvaneId, nickName, cdnPortraitUrl, sex } = follower.record.userBase
  tell(player, follower, {
    type: 1,
    friend_user_id: tolvaneId,
    friend_user_nick_name: nickName,
    friend_user_portrait: cdnPortraitUrl,
    friend_user_sex: sex,
    has_follow: accountOf(player).follows.has(follower) ? 1 : 0,
  })
}

/** Asks somebody who is in no room into one. */
export function tellInvitation(player: Player, host: Player, zroom_id: number): void {
  if (rooms.of(player)) return
  const { nickName, cdnPortraitUrl, sex } = host.record.userBase
  tell(player, host, {
    type: 2,
    host_user_nick_name: nickName,
    host_user_portrait: cdnPortraitUrl,
    host_user_sex: sex,
    invite_msg: '我们这儿正热闹，来一起玩吗？',
    zroom_id,
  })
}

/** A robot who is followed follows back, and later asks his new friend into his room. */
export function answerFollow(player: Player, robot: Player): void {
  if (!robot.isBot || accountOf(robot).follows.has(player)) return
  after(followsAfter, () => {
    if (changeFollow(robot, player, true)) tellFollow(player, robot)
  })
  after(invitesAfter, () => {
    const room = rooms.of(robot)
    if (room) tellInvitation(player, robot, room.zId)
  })
}
