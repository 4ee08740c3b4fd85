import type { Zroom } from '../../src/records'
import { maxPlayers } from './lineUp'
import type { Room } from './room'

export const flag = (value: unknown): 0 | 1 => (value ? 1 : 0)

export const zroomOf = (room: Room): Zroom => ({
  zId: room.zId,
  type: flag(room.isPrivate),
  zType: room.zType,
  gameType: room.gameType,
  gId: room.table.gId,
  isStarted: flag(room.table.isRunning),
  isFull: flag(room.table.sitters.length >= room.max),
  hostUserId: room.host?.record.userBase.tolvaneId ?? 0,
  name: room.name,
  num: room.table.sitters.length,
  lockSeats: Array.from({ length: maxPlayers - room.max }, (_, i) => room.max + i),
  roleConfig: { max: room.max, roleData: room.roleData },
  backGroundIndex: room.background,
})

/** One row of the lobby's lists. */
export const roomListItem = (room: Room) => {
  const { sitters } = room.table
  const host = room.host?.record.userBase
  return {
    zroom_id: room.zId,
    game_id: room.table.gId,
    game_type: room.gameType,
    ztype: room.zType,
    status: flag(room.table.isRunning),
    zroom_player_limit: room.max,
    player_num: sitters.length,
    roomPic: '',
    roomName: room.name,
    host_user_info: { portrait: host?.cdnPortraitUrl ?? '', nick_name: host?.nickName ?? '' },
    hotPoint: 0,
    userCount: sitters.length + room.activeSpectators(room.table).length,
  }
}
