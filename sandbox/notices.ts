import type { PushNotice } from '../src/records'
import { accountOf } from './accounts'
import { changeFollow } from './areas/user'
import { after } from './clock'
import { push } from './sockets'
import { type Player, rooms } from './world'

const followsAfter = 4000
const invitesAfter = 30_000

const tell = (player: Player, content: PushNotice) => push(player, { event: 'PushNotice', content })

/** A robot who is followed follows back, and later asks his new friend into his room. */
export function answerFollow(player: Player, robot: Player): void {
  if (!robot.isBot || accountOf(robot).follows.has(player)) return
  const { tolvaneId, nickName, cdnPortraitUrl, sex } = robot.record.userBase
  after(followsAfter, () => {
    changeFollow(robot, player, true)
    tell(player, {
      type: 1,
      friend_user_id: tolvaneId,
      friend_user_nick_name: nickName,
      friend_user_portrait: cdnPortraitUrl,
      friend_user_sex: sex,
      has_follow: accountOf(player).follows.has(robot) ? 1 : 0,
    })
  })
  after(invitesAfter, () => {
    const room = rooms.of(robot)
    if (!room || rooms.of(player)) return
    tell(player, {
      type: 2,
      host_user_nick_name: nickName,
      host_user_portrait: cdnPortraitUrl,
      host_user_sex: sex,
      invite_msg: '我们这儿正热闹，来一起玩吗？',
      zroom_id: room.zId,
    })
  })
}
