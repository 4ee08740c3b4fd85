import type { Player, Routes } from '../../world'
import { type RoomKind, storytellerSeat } from '../kind'
import type { Lobby } from '../lobby'
import type { Room } from '../room'
import { roomListItem, zroomOf } from '../zroom'
import { hallOf, readHall, standingRooms } from './halls'

const pageLength = 10

const listItem = (room: Room) => {
  const { title, cover, heat } = hallOf(room)
  return { ...roomListItem(room), roomName: title, roomPic: cover, hotPoint: heat }
}

const routes = (lobby: Lobby): Routes => {
  const founded = new WeakMap<Player, Room>()

  /** Open parties, the hottest first; those of followed hosts, or all. */
  const parties = (player: Player, isFollowed: boolean) =>
    [...lobby.rooms.values()]
      .filter(({ kind, isPrivate, table }) => kind === party && !isPrivate && table.sitters.length)
      .filter(({ host }) => !isFollowed || (host && lobby.services.follows(player, host)))
      .sort((a, b) => hallOf(b).heat - hallOf(a).heat)

  return {
    'z/amuseroomlist'({ params, player }) {
      const end = pageLength * Math.max(1, Number(params.page) || 1)
      const rooms = parties(player, params.firendStatus === '1')
      return { zroomList: rooms.slice(end - pageLength, end).map(listItem) }
    },

    /** Nobody has two parties: one that is still open takes the new title. */
    'z/createamuse'({ params, player }) {
      const hall = readHall(params)
      const last = founded.get(player)
      const isOpen = last && lobby.rooms.get(last.zId) === last
      const room = isOpen ? last : lobby.open({ zType: party.zType, gameType: party.gameType })
      founded.set(player, room)
      Object.assign(hallOf(room), hall)
      const again = { errno: 201, errmsg: '你的派对房还开着，已换上新的房名', usermsg: '' }
      return { zroom: zroomOf(room), ...(isOpen && { error: again }) }
    },
  }
}

/** People sit together and talk; whoever comes first hosts. */
export const party: RoomKind = {
  zType: 2,
  gameType: 4,
  name: () => '娱乐房',
  seats: 8,
  hasStoryteller: true,
  fewest: 1,
  statusPath: 'api/v1/ostravelgame/disstatus',
  resultPath: 'api/v1/ostravelgame/overdata',
  joinsOn: ({ host }) => (host ? undefined : storytellerSeat),
  rooms: standingRooms,
  routes,
  beforeGame: ({ room }) => ({ beside: { hotPoint: hallOf(room).heat } }),
}
