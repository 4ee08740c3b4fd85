import { type Player, Refusal } from '../world'
import type { RoomKind } from './kind'
import { roomKinds } from './kinds'
import { Room, type RoomOptions } from './room'
import type { Services } from './services'
import type { Table } from './table'

export interface Place {
  readonly room: Room
  readonly table: Table
}

type KindName = Pick<RoomKind, 'zType' | 'gameType'>

const flagship: KindName = { zType: 0, gameType: 1 }

const maxClosedRooms = 50

/** All open rooms, and the spectators who look for another room. */
export class Lobby {
  readonly rooms = new Map<number, Room>()
  private readonly pool = new Set<Player>()
  /** Last games of closed rooms: phones that slept while a room closed still request them. */
  private readonly closed = new Map<number, Place>()
  private lastGId = 700_000

  constructor(
    readonly services: Services,
    readonly kinds: readonly RoomKind[] = roomKinds,
  ) {}

  open(options: Partial<RoomOptions & KindName> = {}) {
    const kind = this.kindOf({ ...flagship, ...options })
    const zId = options.zId ?? this.freeNumber()
    const room = new Room(kind, { ...options, zId }, this.services, () => ++this.lastGId)
    this.rooms.set(room.zId, room)
    return room
  }

  kindOf({ zType, gameType }: KindName) {
    const kind = this.kinds.find((kind) => kind.zType === zType && kind.gameType === gameType)
    if (!kind) throw new Refusal(500, '暂无房间类型')
    return kind
  }

  step() {
    for (const room of this.rooms.values()) {
      room.kind.step?.(room, this)
      room.step()
      if (room.isAbandoned) this.close(room)
    }
  }

  /** Returns the closed room of this game, if the player was there or had been removed. */
  closedPlaceOf(gId: number, player: Player) {
    const place = this.closed.get(gId)
    return place?.table.has(player) || place?.table.removed.has(player) ? place : undefined
  }

  private close(room: Room) {
    const { table } = room
    this.rooms.delete(room.zId)
    this.closed.set(table.gId, { room, table })
    const [oldest] = this.closed.keys()
    if (this.closed.size > maxClosedRooms) this.closed.delete(oldest)
  }

  byNumber(zId: number): Room {
    const room = this.rooms.get(zId)
    if (!room) throw new Refusal(500, '房间不存在')
    return room
  }

  find(gId: number): Place | undefined {
    for (const room of this.rooms.values()) {
      const table = room.tableOf(gId)
      if (table) return { room, table }
    }
  }

  byGame(gId: number): Place {
    const place = this.find(gId)
    if (!place) throw new Refusal(500, '游戏不存在')
    return place
  }

  /** Returns the room that the player is in, or else one that keeps the player's seat. */
  placeOf(player: Player): Place | undefined {
    const rooms = [...this.rooms.values()]
    const room =
      rooms.find(({ table }) => table.has(player)) ??
      rooms.find(({ table }) => table.sitterOf(player))
    return room && { room, table: room.table }
  }

  /**
   * Returns the room that keeps the player's seat while the player visits other pages. Some room
   * types keep seats only during a game.
   */
  ownPlaceOf(player: Player): Place | undefined {
    const place = this.placeOf(player)
    const isKept = place?.table.isRunning || place?.room.kind.canMinimise
    return isKept && place?.table.sitterOf(player) ? place : undefined
  }

  /** Moves the player into a room and out of the previous one: nobody can be in two rooms. */
  enter(player: Player, room: Room, how: 'join' | 'spectate') {
    const last = this.placeOf(player)
    const changes = last && last.room !== room
    if (changes && last.table.isRunning && last.table.sitterOf(player))
      throw new Refusal(500, '你有一局正在进行的游戏')
    // Enter the new room first: if it refuses the player, the player stays in the previous one.
    room[how](player)
    if (changes) last.room.leave(last.table, player)
    this.pool.delete(player)
  }

  /** Returns public rooms of a type with players and a free seat, the fullest first. */
  waitingRooms(player: Player, kind: RoomKind) {
    return [...this.rooms.values()]
      .filter((room) => room.kind === kind && !room.isPrivate && room.canBeJoined)
      .filter(({ table }) => table.sitters.length && !table.has(player))
      .sort((a, b) => b.table.sitters.length - a.table.sitters.length)
  }

  /**
   * Returns public game rooms with players, except the player's own, joinable rooms first. If
   * `isOfFriends`, only rooms with somebody whom `player` follows, otherwise only the others.
   */
  listed(player: Player, isOfFriends: boolean) {
    const { follows } = this.services
    return [...this.rooms.values()]
      .filter(
        ({ isPrivate, kind, table }) =>
          !isPrivate &&
          kind.newGame &&
          table.sitters.length > 0 &&
          !table.sitterOf(player) &&
          table.sitters.some((sitter) => follows(player, sitter.player)) === isOfFriends,
      )
      .sort((a, b) => Number(b.canBeJoined) - Number(a.canBeJoined))
  }

  /** Call when a spectator starts or stops looking for another room with a free seat. */
  setPooling(player: Player, isPooling: boolean) {
    if (isPooling) this.pool.add(player)
    else this.pool.delete(player)
  }

  /** Returns another room with a free seat, but only if the player is looking for one. */
  poolMatch(player: Player, watched: Room) {
    if (!this.pool.has(player)) return undefined
    return this.waitingRooms(player, watched.kind).find((room) => room !== watched)
  }

  isPooling(player: Player) {
    return this.pool.has(player)
  }

  private freeNumber() {
    const free = Array.from({ length: 9000 }, (_, i) => 1000 + i).filter((n) => !this.rooms.has(n))
    return free[Math.floor(this.services.random() * free.length)]
  }
}
