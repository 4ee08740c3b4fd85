import type { PushNotice } from '../src/records'
import { accountOf } from './accounts'
import { after } from './clock'
import { changeFollow } from './people'
import { push } from './sockets'
import { sendMessage } from './talks'
import { type Player, players, rooms } from './world'

const robotFollowDelay = 4000
const robotWriteDelay = 15_000
const robotInviteDelay = 30_000

/** Sends a notice to the player's phone, unless the player has blocked the sender. */
function notify(player: Player, from: Player, content: PushNotice): void {
  if (!accountOf(player).blocked.has(from)) push(player, { event: 'PushNotice', content })
}

export function notifyFollow(player: Player, follower: Player): void {
  const { tolvaneId, nickName, cdnPortraitUrl, sex } = follower.record.userBase
  notify(player, follower, {
    type: 1,
    friend_user_id: tolvaneId,
    friend_user_nick_name: nickName,
    friend_user_portrait: cdnPortraitUrl,
    friend_user_sex: sex,
    has_follow: accountOf(player).follows.has(follower) ? 1 : 0,
  })
}

/** Invites a player to a room in the name of `host`, unless the player is already in a room. */
export function notifyInvitation(player: Player, host: Player, zroom_id: number): void {
  if (rooms.of(player)) return
  const { nickName, cdnPortraitUrl, sex } = host.record.userBase
  notify(player, host, {
    type: 2,
    host_user_nick_name: nickName,
    host_user_portrait: cdnPortraitUrl,
    host_user_sex: sex,
    invite_msg: '我们这儿正热闹，来一起玩吗？',
    zroom_id,
  })
}

/**
 * Invites a player who isn't in a room to the festival, in the name of robots that follow the
 * player.
 */
function notifyFestival(player: Player): void {
  if (rooms.of(player)) return
  const guests = [...players.values()].filter(
    (other) => other.isBot && accountOf(other).follows.has(player),
  )
  if (!guests.length) return
  notify(player, guests[0], {
    type: 3,
    activity_name: '新年活动',
    activity_link_url: '/pages/activity/newYear/newYear',
    join_user_list: guests.slice(0, 5).map(({ record: { userBase } }) => ({
      portrait: userBase.cdnPortraitUrl,
      nick_name: userBase.nickName,
      sex: userBase.sex,
    })),
  })
}

function sendChat(from: Player, player: Player, content: string): void {
  const { tolvaneId, nickName, cdnPortraitUrl, sex } = from.record.userBase
  sendMessage(from, player, 'text', { content })
  notify(player, from, {
    type: 4,
    user_id: tolvaneId,
    nick_name: nickName,
    portrait: cdnPortraitUrl,
    sex,
    content,
  })
}

/**
 * Call when a player follows somebody. A robot that doesn't follow the player yet follows back,
 * writes, and invites the player if the player isn't in a room.
 */
export function reactToFollow(player: Player, robot: Player): void {
  if (!robot.isBot || accountOf(robot).follows.has(player)) return
  after(robotFollowDelay, () => {
    if (changeFollow(robot, player, true)) notifyFollow(player, robot)
  })
  after(robotWriteDelay, () => sendChat(robot, player, '很高兴认识你！有空一起玩呀'))
  after(robotInviteDelay, () => {
    const room = rooms.of(robot)
    if (room) notifyInvitation(player, robot, room.zId)
    else notifyFestival(player)
  })
}
