/*
 * Converts a room into the records clients receive: `zroomOf` for the room itself and
 * `roomListItem` for a row in a list.
 */
import type { Zroom } from '../../src/records'
import type { Room } from './room'

/**
 * Goes by truthiness, so 0, an empty text and `undefined` all give 0. Pass a comparison, not a
 * seat number, since seat 0 would count as false.
 */
export const flag = (value: unknown): 0 | 1 => (value ? 1 : 0)

/**
 * `lockSeats` lists the seats from `max` upwards: with 10 seats and a `max` of 7 it is 7, 8 and 9.
 * A room without a host sends 0 as `hostUserId`.
 */
export const zroomOf = (room: Room): Zroom => ({
  zId: room.zId,
  type: flag(room.isPrivate),
  zType: room.kind.zType,
  gameType: room.kind.gameType,
  gId: room.table.gId,
  isStarted: flag(room.table.isRunning),
  isFull: flag(room.isFull),
  hostUserId: room.host?.record.userBase.tolvaneId ?? 0,
  name: room.name,
  num: room.table.players.length,
  lockSeats: Array.from({ length: room.kind.seats - room.max }, (_, i) => room.max + i),
  roleConfig: { max: room.max, roleData: room.roleData },
  backGroundIndex: room.background,
})

/** Returns a row for the lobby's lists of rooms. */
export const roomListItem = (room: Room) => {
  const { sitters } = room.table
  const host = room.host?.record.userBase
  return {
    zroom_id: room.zId,
    game_id: room.table.gId,
    game_type: room.kind.gameType,
    ztype: room.kind.zType,
    status: flag(room.table.isRunning),
    zroom_player_limit: room.max,
    player_num: room.settled.length,
    roomPic: '',
    roomName: room.name,
    host_user_info: { portrait: host?.cdnPortraitUrl ?? '', nick_name: host?.nickName ?? '' },
    hotPoint: 0,
    userCount: sitters.length + room.presence.activeSpectators(room.table).length,
  }
}
