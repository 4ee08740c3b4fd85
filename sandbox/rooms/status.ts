/*
 * Assembles the whole status reply that a phone polls. It takes the viewer's view of the game once
 * and combines it with data of the room, the people, the messages and the pool. The defaults are
 * written first and the view is spread over them, so the order of the fields decides which value
 * wins.
 */
import { hostSeat, type RoomStatus } from '../../src/records'
import type { Player } from '../world'
import { backgroundList } from './backgrounds'
import type { Lobby, Place } from './lobby'
import { ownRecord, seatList, seatUser, viewFor } from './seats'
import { flag, zroomOf } from './zroom'

/**
 * The room's fields are present only if the lobby has a match; spreading undefined adds nothing,
 * and `haveMatchRoom` is then 0.
 */
const poolOffer = (lobby: Lobby, { room }: Place, viewer: Player) => {
  const match = lobby.poolMatch(viewer, room)
  return {
    parcelStatus: flag(lobby.isPooling(viewer)),
    haveMatchRoom: flag(match),
    ...(match && {
      zRoomId: match.zId,
      gameId: match.table.gId,
      roomUserList: match.table.sitters.map(({ player }) => ({
        portraitUrl: player.record.userBase.portraitUrl,
      })),
    }),
  }
}

/** Returns a room's status, with the data of the game that the viewer may see. */
export const statusFor = (lobby: Lobby, place: Place, viewer: Player): RoomStatus => {
  const { room, table } = place
  const { gId, game, messages } = table
  // Undefined for a spectator, 0 for the first seat, hence the comparison with undefined below.
  const seat = table.seatOf(viewer)
  const view = viewFor(place, viewer)
  // Game time in whole seconds, rounded down: 24,999 ms gives 24. `overTime` starts out equal to
  // it, which leaves no time to count down unless the view sets its own.
  const serverTime = Math.floor(lobby.services.now() / 1000)
  // `gId` belongs to the table that was asked for, while `room.table` is the current one. After a
  // game ends, the two can differ, and `nextGId` leads phones to the new table.
  return {
    lastMId: messages.lastId,
    bolSpectator: flag(seat === undefined),
    spectatorNum: room.presence.activeSpectators(table).length,
    nextGId: game?.isOver ? room.table.gId : 0,
    zroom: {
      ...zroomOf(room),
      gId,
      hostBackGroundList: backgroundList(room.background, room.host),
    },
    game: {
      gId,
      status: table.phase,
      serverTime,
      overTime: serverTime,
      round: 0,
      statusData: {},
      ...view.game,
    },
    user: ownRecord(place, viewer, view),
    userList: seatList(place, viewer, view),
    msgList: room.kind.hasOneMessageList ? messages.allFor(viewer, seat) : messages.logFor(seat),
    ...{ parcelInfo: poolOffer(lobby, place, viewer) },
    ...(room.kind.hasStoryteller && {
      storyPlayer: seatUser(place, viewer, view, hostSeat),
    }),
    ...view.beside,
  }
}
