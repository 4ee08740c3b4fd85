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

  /** Returns the public parties, or only those of followed hosts, the most popular first. */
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

    /** Creates a party. If the player's last party is still open, it gets the new title instead. */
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
  /** Listeners without a seat may write, too. */
  'g/ostravelspublic'({ params, player }, place) {
    postPublic(place, player, readLine(params))
    activityOf(place.room).answer()
  },
  'g/ostravelchangehost'(call, { room }) {
    const heir = otherPlayer(call.params.yUId)
    room.handOver(call.player, heir)
    room.muted.delete(heir)
  },
  /** Also post a new notice in the chat, for players who never open the notice board. */
  'z/bulletin'(call, place) {
    hostCalls['z/bulletin'](call, place)
    const { bulletin } = notesOf(place.room)
    if (bulletin.trim()) place.table.messages.post(MessageType.log, bulletin)
  },
}

/** Rooms without a game. A player who joins while there is no host becomes the host. */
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
  seatToJoin: ({ host }) => (host ? undefined : hostSeat),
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
