/*
 * Builds the lists of people in a status reply, as one particular viewer may see them. `viewFor`
 * asks the game once for the viewer's data, and the caller passes that view on to the functions
 * for seats, so that they agree with each other. A person's entry starts from the profile, gets
 * flags from the room and table, and ends with what the view reveals about the seat.
 */
import type { SeatList, SeatUser, TakenSeat } from '../../src/records'
import type { Player } from '../world'
import type { GameView } from './kind'
import type { Place } from './lobby'
import { flag } from './zroom'

/**
 * One shared object stands for all empty seats, so don't change it in place.
 */
const emptySeat: SeatUser = {
  isSelf: 0,
  isEmpty: 1,
  isHost: 0,
  userBase: {},
  userOutcome: { experience: 0, expLevel: 'Lv.1', expLevelNum: 1, totalNum: 0, winRate: '0.0%' },
  userAsset: {},
  userFollow: { hasFollow: 0, hasFollowed: 0, followNum: 0, fansNum: 0 },
  userMedal: { achievedNum: 0, achievedMedal: [] },
}

/**
 * Spread before the data of the view, so that a role stays 0 unless the game reveals it to this
 * viewer.
 */
const noRole = { selfRole: 0, showRole: 0 }

/**
 * Viewers get their own record in full; for anyone else, `seenBy` decides what is visible.
 */
const recordSeenBy = ({ room }: Place, viewer: Player, player: Player) =>
  viewer === player ? player.record : room.services.seenBy(viewer, player)

/**
 * The `seqId` is -1 because 0 is a real seat. The flags follow the spread record and so win over
 * fields of the same name.
 */
const spectatorRecord = (place: Place, viewer: Player, player: Player): TakenSeat => ({
  ...recordSeenBy(place, viewer, player),
  isSelf: flag(player === viewer),
  isEmpty: 0,
  isHost: 0,
  userGame: { gId: place.table.gId, seqId: -1, isReady: 0, isOffline: 0, ...noRole },
})

export const spectatorList = (place: Place, viewer: Player): SeatList => {
  const user = place.room.presence
    .activeSpectators(place.table)
    .map((player) => spectatorRecord(place, viewer, player))
  return { userNum: user.length, user }
}

/** Returns the data that a viewer may see of the running game, or of the wait before it. */
export const viewFor = (place: Place, viewer: Player): GameView => {
  const { room, table } = place
  const looker = table.viewerOf(viewer)
  // A table without a game falls back to what the room type shows before one, and then to an empty
  // view. Readers must therefore expect `ofSeat`, `game` and `beside` to be missing.
  return table.game?.stateFor(looker) ?? room.kind.beforeGame?.(place, looker) ?? {}
}

export const seatUser = (place: Place, viewer: Player, view: GameView, seat: number): SeatUser => {
  const { room, table } = place
  const sitter = table.seats[seat]
  if (!sitter) return emptySeat
  return {
    ...recordSeenBy(place, viewer, sitter.player),
    isSelf: flag(sitter.player === viewer),
    isEmpty: 0,
    isHost: flag(sitter.player === room.host),
    userGame: {
      gId: table.gId,
      seqId: seat,
      isReady: flag(room.isReady(sitter)),
      isOffline: flag(room.presence.isOffline(sitter)),
      ...noRole,
      ...view.ofSeat?.(seat),
    },
  }
}

/**
 * The list has an entry for each seat of the room type, also for empty ones, so an entry's index
 * is its seat number. Its length can thus be greater than `userNum`.
 */
export const seatList = (place: Place, viewer: Player, view: GameView): SeatList => ({
  userNum: place.table.players.length,
  user: Array.from({ length: place.room.kind.seats }, (_, seat) =>
    seatUser(place, viewer, view, seat),
  ),
})

/** Returns the viewer's own profile, with the data of a seat or of a spectator. */
export const ownRecord = (place: Place, viewer: Player, view: GameView) => {
  const seat = place.table.seatOf(viewer)
  // Compares with undefined because seat 0 is valid. The cast holds because a seat that `seatOf`
  // found is taken, so `seatUser` doesn't return the empty one.
  return seat === undefined
    ? spectatorRecord(place, viewer, viewer)
    : (seatUser(place, viewer, view, seat) as TakenSeat)
}
