import { hostSeat, MessageType } from '../../../src/records'
import { otherPlayer } from '../../people'
import type { Player, Routes } from '../../world'
import type { RoomCalls, RoomKind } from '../kind'
import type { Lobby } from '../lobby'
import type { Room } from '../room'
import { hostCalls, readLine } from '../story/calls'
import { canSpeak, notesOf, postPublic } from '../story/roomNotes'
import { flag, roomListItem, zroomOf } from '../zroom'
import { infoOf, heatOf, readPartyInfo, permanentRooms } from './partyInfo'
import { activityOf } from './robotActivity'

const pageLength = 10

const listItem = (room: Room) => {
  const { title, cover } = infoOf(room)
  return { ...roomListItem(room), roomName: title, roomPic: cover, hotPoint: heatOf(room) }
}

const routes = (lobby: Lobby): Routes => {
  const lastPartyOf = new WeakMap<Player, Room>()

  /** Open parties, the hottest first; those of followed hosts, or all. */
  const parties = (player: Player, isFollowed: boolean) =>
    [...lobby.rooms.values()]
      .filter(({ kind, isPrivate, table }) => kind === party && !isPrivate && table.sitters.length)
      .filter(({ host }) => !isFollowed || (host && lobby.services.follows(player, host)))
      .sort((a, b) => heatOf(b) - heatOf(a))

  return {
    'z/amuseroomlist'({ params, player }) {
      const end = pageLength * Math.max(1, Number(params.page) || 1)
      const rooms = parties(player, params.firendStatus === '1')
      return { zroomList: rooms.slice(end - pageLength, end).map(listItem) }
    },

    /** Nobody has two parties: one that is still open takes the new title. */
    'z/createamuse'({ params, player }) {
      const info = readPartyInfo(params)
      const last = lastPartyOf.get(player)
      const isOpen = last && lobby.rooms.get(last.zId) === last
      const room = isOpen ? last : lobby.open({ zType: party.zType, gameType: party.gameType })
      lastPartyOf.set(player, room)
      Object.assign(infoOf(room), info)
      const again = { errno: 201, errmsg: '你的派对房还开着，已换上新的房名', usermsg: '' }
      return { zroom: zroomOf(room), ...(isOpen && { error: again }) }
    },
  }
}

const calls: RoomCalls = {
  ...hostCalls,
  /** Those who only listen write as well. */
  'g/ostravelspublic'({ params, player }, place) {
    postPublic(place, player, readLine(params))
    activityOf(place.room).answer()
  },
  'g/ostravelchangehost'(call, { room }) {
    const heir = otherPlayer(call.params.yUId)
    room.handOver(call.player, heir)
    room.muted.delete(heir)
  },
  /** A new notice also stands in the chat, for those who never open the board. */
  'z/bulletin'(call, place) {
    hostCalls['z/bulletin'](call, place)
    const { bulletin } = notesOf(place.room)
    if (bulletin.trim()) place.table.messages.post(MessageType.log, bulletin)
  },
}

/** People sit together and talk; whoever comes first hosts. */
export const party: RoomKind = {
  zType: 2,
  gameType: 4,
  name: () => '娱乐房',
  seats: 8,
  hasStoryteller: true,
  minPlayers: 1,
  canMinimise: true,
  hasRobotHosts: true,
  hostTitle: ({ record }) => `[房主]${record.userBase.nickName}`,
  statusPath: 'api/v1/ostravelgame/disstatus',
  resultPath: 'api/v1/ostravelgame/overdata',
  giftEvent: 'OstravelGameMsgResponse',
  joinsOn: ({ host }) => (host ? undefined : hostSeat),
  rooms: permanentRooms,
  routes,
  calls,
  beforeGame: (place) => ({
    beside: { hotPoint: heatOf(place.room) },
    ofSeat: (seat) => ({ isReady: 0, canVote: 1, canSpeak: flag(canSpeak(place, seat)) }),
  }),
  takeGift(room, { gift, count }) {
    infoOf(room).heat += (gift.coin_num || gift.gold_coin_num) * count
  },
  step: (room, lobby) => activityOf(room).step(lobby),
}
