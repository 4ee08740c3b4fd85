/*
 * Builds the table of request paths for rooms out of the lobby's room types. A handler first finds
 * its place, the pair of a room and a table, from the game or room number in the request. It then
 * changes the room or answers with data for the player who asks. Handlers built by `inRoom` demand
 * that the player is at the table, those built by `polled` answer 'ping' to strangers, and joining
 * or searching works from outside. The lobby holds the shared state, and each route is wrapped so
 * that the lobby steps before its handler runs.
 */
import type { RoomActionReply, RoomReply } from '../../src/records'
import { switches } from '../switches'
import { type Call, ownEntry, type Player, Refusal, type Routes } from '../world'
import { roomCalls } from './calls'
import type { Lobby, Place } from './lobby'
import { resultFor } from './result'
import { statusFor } from './status'
import { Removal, removalText } from './table'
import { flag, roomListItem, zroomOf } from './zroom'

/**
 * Keys may be a bare path or a path, a space and an `actionType`. Only the part before the space
 * is kept, and the set merges repeats: 'g/a x' and 'g/a y' give one 'g/a'. The default `{}` covers
 * room types that lack `moves` or `calls`.
 */
const pathsOf = (...calls: (object | undefined)[]) =>
  new Set(calls.flatMap((named = {}) => Object.keys(named)).map((name) => name.split(' ')[0]))

export const roomRoutes = (lobby: Lobby): Routes => {
  const { kinds } = lobby

  /**
   * Advances all rooms before a request, because a phase's time may be up, and after it, because
   * the request may have ended a phase.
   */
  const upToDate = (handle: (call: Call) => unknown) => (call: Call) => {
    lobby.step()
    const answer = handle(call)
    // Not reached when `handle` throws a refusal; the first step of the next request then does
    // this work.
    lobby.step()
    return answer
  }
  const allUpToDate = (routes: Record<string, (call: Call) => unknown>): Routes =>
    Object.fromEntries(Object.entries(routes).map(([path, handle]) => [path, upToDate(handle)]))

  /** Returns the room and game of a request, which contains `gId` or `gameId`, or else `zId`. */
  const placeOf = ({ params: { gId, gameId, zId } }: Call): Place => {
    // An empty `gId` counts as absent here, so the request falls through to `zId`. A room number
    // leads to the room's current table, while a game number can name an earlier one.
    if (gId ?? gameId) return lobby.byGame(Number(gId ?? gameId))
    const room = lobby.byNumber(Number(zId))
    return { room, table: room.table }
  }

  /** Handles requests from people in a room. Room types can replace the shared handlers. */
  const inRoom = (path: string) => (call: Call) => {
    const place = placeOf(call)
    const { player, params } = call
    const { table } = place
    // Membership is checked before `noteActivity`, so a request from someone who has left or was
    // removed doesn't count as a sign of life.
    if (!table.has(player)) throw new Refusal(500, removalText(table.removed.get(player)))
    place.room.presence.noteActivity(table, player)
    // Prefers the entry for this exact `actionType` over the one for the whole path. With
    // 'g/submitaction' and `start`, it tries 'g/submitaction start' first and then
    // 'g/submitaction'.
    const find = <T>(calls: Readonly<Record<string, T | undefined>> = {}) =>
      calls[`${path} ${params.actionType}`] ?? calls[path]
    const { kind } = place.room
    // Moves come first: the entry only translates the parameters into a move, and `room.play`
    // carries it out. Other calls answer by themselves, and those of the room type win over the
    // shared `roomCalls`.
    const readMove = find(kind.moves)
    if (readMove) return place.room.play(table, player, readMove(params))
    const answer = find(kind.calls) ?? find(roomCalls)
    if (!answer) throw new Refusal(500, '暂不支持该操作')
    return answer(call, place)
  }

  // Makes the handler for joining or watching. A request with `gId` means one particular game, one
  // with `zId` just the room, whatever game it has now.
  const enter = (how: 'join' | 'spectate') => (call: Call) => {
    const { gId, zId } = call.params
    const room = gId ? placeOf(call).room : lobby.byNumber(Number(zId))
    // The room may have moved on to a new table since the phone learned the number. If game 7 was
    // asked for and the room is now at game 8, the player is refused instead of landing in a
    // different game.
    if (gId && room.table.gId !== Number(gId)) throw new Refusal(500, '该局游戏已经结束')
    lobby.enter(call.player, room, how)
    return { gId: room.table.gId, zroom: zroomOf(room) }
  }

  const leave = (call: Call) => {
    // Uses `find`, whose result may be undefined, so leaving a game that is gone can still succeed
    // and end the pooling below. With the switch on, a missing place is refused like a second
    // leave.
    const place = lobby.find(Number(call.params.gId))
    if (switches.refusesSecondLeave && !place?.table.canLeave(call.player))
      throw new Refusal(500, removalText(place?.table.removed.get(call.player)))
    place?.room.leave(place.table, call.player)
    lobby.setPooling(call.player, false)
  }

  const joinOrLeave: Readonly<Record<string, (call: Call) => RoomActionReply | void>> = {
    join: enter('join'),
    joinroom: enter('join'),
    ostraveljoin: enter('join'),
    spectate: enter('spectate'),
    leave,
    spectateout: leave,
  }

  // Without parameters this means `zType` 0 and `gameType` 1. A caller that passes `zType`
  // overrides the request, as the two 'ostravel' actions do with 2.
  const kindNamed = ({ params }: Call, zType = Number(params.zType ?? 0)) =>
    lobby.kindOf({ zType, gameType: Number(params.gameType ?? 1) })

  const create = (call: Call, zType?: number) => {
    // Only `fastType` '1' sets a maximum of 6; otherwise `max` stays undefined and `lobby.open`
    // decides.
    const max = call.params.fastType === '1' ? 6 : undefined
    const { gameType, ...kind } = kindNamed(call, zType)
    return { zroom: zroomOf(lobby.open({ zType: kind.zType, gameType, max })) }
  }
  // Takes the first waiting room that the lobby offers this player for the room type, and opens a
  // new one only if there is none. Room types without `newGame` are refused before a room is
  // opened.
  const quickMatch = (call: Call, zType?: number) => {
    const kind = kindNamed(call, zType)
    if (!kind.newGame) throw new Refusal(500, '暂无房间类型')
    return {
      zroom: zroomOf(
        lobby.waitingRooms(call.player, kind)[0] ??
          lobby.open({ zType: kind.zType, gameType: kind.gameType }),
      ),
    }
  }
  const roomActions: Readonly<Record<string, (call: Call) => RoomReply>> = {
    search: ({ params }) => ({ zroom: zroomOf(lobby.byNumber(Number(params.zId))) }),
    create: (call) => create(call),
    createostravel: (call) => create(call, 2),
    fast: (call) => quickMatch(call),
    fastOstravel: (call) => quickMatch(call, 2),
  }

  // Wraps an answer for phones that ask again and again. The order of the checks matters: a
  // removed player has to get the refusal, and would get only 'ping' if the test for being at the
  // table came first.
  const polled =
    <Payload>(answer: (place: Place, player: Player) => Payload) =>
    ({ params, player }: Call) => {
      const gId = Number(params.gameId)
      // A missing `gameId` becomes NaN, which ends here just like 0.
      if (!gId) return 'ping'
      const place = lobby.find(gId)
      // If the room is closed, the player was normally offline: rooms close when everybody is.
      const removed = place ? place.table.removed.get(player) : Removal.offline
      // The `Removal` value doubles as the code of the refusal, so it has to be nonzero for each
      // reason that phones should hear about.
      if (removed) throw new Refusal(removed, '你已离开房间')
      if (!place?.table.has(player)) return 'ping'
      place.room.presence.noteActivity(place.table, player)
      return answer(place, player)
    }

  const status = polled((place, player) => statusFor(lobby, place, player))
  const messages = polled(({ table }, player) => ({
    msgList: table.messages.giftsAndCommentsFor(player),
    lastMId: table.messages.lastId,
  }))
  const result = polled(resultFor)

  /** Returns the room's status. Two flags say whether the player was kicked out or was offline. */
  const statusBesideOutcome = (call: Call) => {
    const gId = Number(call.params.gId)
    // Closed rooms are asked first, so that a player whose room closed still gets a last status
    // with `bolKickOut` set, instead of the empty reply for strangers.
    const closed = lobby.closedPlaceOf(gId, call.player)
    const place = closed ?? lobby.find(gId)
    const removed = closed ? Removal.offline : place?.table.removed.get(call.player)
    // Someone who neither sits, watches nor was removed gets an empty object, not an error.
    if (!place || !(removed || place.table.has(call.player))) return {}
    place.room.presence.noteActivity(place.table, call.player)
    return {
      ...statusFor(lobby, place, call.player),
      bolActiveKickOut: flag(removed === Removal.kicked),
      bolKickOut: flag(removed === Removal.offline),
    }
  }

  const pathsInRoom = pathsOf(roomCalls, ...kinds.flatMap(({ moves, calls }) => [moves, calls]))

  const otherRoutes: Routes = {
    'g/parcel': ({ params, player }) => lobby.setPooling(player, params.type === '1'),
    'z/zroomaction'(call) {
      // An empty `actionType` means a quick match: the task list of a festival may send this.
      const action = ownEntry(roomActions, call.params.actionType || 'fast')
      if (!action) throw new Refusal(500, '暂不支持该操作')
      return action(call)
    },
    'z/changeroomztype'({ params, player }) {
      const zType = Number(params.ztype)
      // Several room types have `zType` 2. In this request, it means the automatic storyteller.
      const kind = lobby.kindOf({ zType, gameType: zType === 2 ? 2 : 1 })
      lobby.byNumber(Number(params.zId)).changeKind(player, kind)
    },
    'z/roomlist': ({ params, player }) => ({
      zroomList: lobby.listed(player, params.firendStatus === '1').map(roomListItem),
    }),
    'api/v1/game/msg': messages,
    'api/v1/ostravelgame/msg': messages,
  }

  // Later entries replace earlier ones with the same path. The explicit 'g/submitaction' must
  // therefore follow the paths in rooms: it handles joining and leaving itself, since a player who
  // joins isn't at the table yet and `inRoom` would refuse. Routes of the room types come last and
  // can replace the others.
  return allUpToDate({
    ...Object.fromEntries([...pathsInRoom].map((path) => [path, inRoom(path)])),
    ...otherRoutes,
    'g/submitaction': (call) =>
      (ownEntry(joinOrLeave, call.params.actionType) ?? inRoom('g/submitaction'))(call),
    ...Object.fromEntries(
      kinds.flatMap(({ statusPath, resultPath }) => [
        [statusPath, statusPath.startsWith('api/') ? status : statusBesideOutcome],
        [resultPath, result],
      ]),
    ),
    ...Object.assign({}, ...kinds.map(({ routes }) => routes?.(lobby))),
  })
}
