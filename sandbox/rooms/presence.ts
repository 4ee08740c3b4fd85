import type { Player } from '../world'
import type { Room } from './room'
import type { Sitter, Table } from './table'

/** Without a poll for that long a player counts as offline … */
const offlineAfter = 15_000
/** … and loses his seat as long as no game runs. */
const seatLostAfter = 120_000
/** A weak line is gone for the last part of each period. */
const weakConnection = { period: 90_000, holds: 60_000 }

/** Who of a room's people is there: phones tell by their polls, and by all that their players do. */
export class Presence {
  private readonly openedAt: number

  constructor(private readonly room: Room) {
    this.openedAt = room.services.now()
  }

  /** Notes a poll or an action: the player is still there. */
  noteActivity(table: Table, player: Player) {
    const { room } = this
    const now = room.services.wallTime()
    const sitter = table.sitterOf(player)
    if (sitter) sitter.seenAt = now
    else if (table.spectators.has(player)) table.spectators.set(player, now)
    // Who is away still asks for the last game; his seat for the next one waits for him.
    const next = room.kind.canMinimise && table.game?.isOver && room.table.sitterOf(player)
    if (next) next.seenAt = now
  }

  isOffline({ player, seenAt }: Sitter) {
    const { kind } = this.room
    if (player.isBot) return this.hasLostConnection(player)
    return this.absence(player, seenAt) > (kind.offlineAfter ?? offlineAfter)
  }

  /** Milliseconds for which nobody has heard of a player. */
  absence(player: Player, seenAt: number) {
    const { kind, services } = this.room
    return kind.pollsOnlyVisible && services.isConnected(player) ? 0 : services.wallTime() - seenAt
  }

  /** People and robots without a seat. */
  activeSpectators(table: Table) {
    return [...this.peopleWatching(table), ...this.room.watchers]
  }

  /** Everybody who looks at a table just now. */
  audience(table: Table) {
    const online = table.sitters.filter((sitter) => !sitter.player.isBot && !this.isOffline(sitter))
    return [...online.map(({ player }) => player), ...this.peopleWatching(table)]
  }

  /** No person sits here, watches, or still looks at the result of an earlier game. */
  get isDeserted() {
    const { table, allTables } = this.room
    return (
      table.sitters.every(({ player }) => player.isBot) &&
      allTables.every((one) => !this.audience(one).length)
    )
  }

  /** People who have been away for too long to keep their seats. */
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
