import type { Player } from '../world'
import type { Room } from './room'
import type { Sitter, Table } from './table'

/** Time without a request after which a player counts as offline, in ms. */
const offlineAfter = 15_000
/** Time without a request after which a player loses the seat while no game runs, in ms. */
const seatLostAfter = 120_000
/** An unstable connection: it works for the first `holds` ms of each `period`. */
const weakConnection = { period: 90_000, holds: 60_000 }

/** Knows which people in a room are online: each poll or other request shows that its sender is. */
export class Presence {
  private readonly openedAt: number

  constructor(private readonly room: Room) {
    this.openedAt = room.services.now()
  }

  /** Call for each poll or other request of a player in the room: the player is online. */
  noteActivity(table: Table, player: Player) {
    const { room } = this
    const now = room.services.wallTime()
    const sitter = table.sitterOf(player)
    if (sitter) sitter.seenAt = now
    else if (table.spectators.has(player)) table.spectators.set(player, now)
    // If a player has minimised the room, the app still polls the finished game: also keep the
    // player's seat in the next game.
    const next = room.kind.canMinimise && table.game?.isOver && room.table.sitterOf(player)
    if (next) next.seenAt = now
  }

  isOffline({ player, seenAt }: Sitter) {
    const { kind } = this.room
    if (player.isBot) return this.hasLostConnection(player)
    return this.absence(player, seenAt) > (kind.offlineAfter ?? offlineAfter)
  }

  /** Returns the ms since a player's last request; 0 if an open WebSocket counts as presence. */
  absence(player: Player, seenAt: number) {
    const { kind, services } = this.room
    return kind.pollsOnlyVisible && services.isConnected(player) ? 0 : services.wallTime() - seenAt
  }

  /** Returns the spectators who are online, including robots. */
  activeSpectators(table: Table) {
    return [...this.peopleWatching(table), ...this.room.watchers]
  }

  /** Returns the real players and spectators of a game who are online. */
  audience(table: Table) {
    const online = table.sitters.filter((sitter) => !sitter.player.isBot && !this.isOffline(sitter))
    return [...online.map(({ player }) => player), ...this.peopleWatching(table)]
  }

  /** Whether no real player has a seat, watches, or looks at the result of an earlier game. */
  get isDeserted() {
    const { table, allTables } = this.room
    return (
      table.sitters.every(({ player }) => player.isBot) &&
      allTables.every((one) => !this.audience(one).length)
    )
  }

  /** Returns the players who have been offline for too long to keep their seats. */
  longAbsent() {
    return this.room.table.sitters
      .filter(({ player, seenAt }) => !player.isBot && this.absence(player, seenAt) > seatLostAfter)
      .map(({ player }) => player)
  }

  peopleWatching({ spectators }: Table) {
    return [...spectators]
      .filter(([player, seenAt]) => this.absence(player, seenAt) <= offlineAfter)
      .map(([player]) => player)
  }

  private hasLostConnection(robot: Player) {
    const { options, services, table } = this.room
    if (options.weakSeat === undefined || table.seatOf(robot) !== options.weakSeat) return false
    return (services.now() - this.openedAt) % weakConnection.period >= weakConnection.holds
  }
}
