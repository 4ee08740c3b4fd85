import type { Player } from '../world'
import type { Room } from './room'

/** How long a robot host waits once all are ready: robots leave time to read the last result. */
const hostPause = { withPeople: 5000, alone: 20_000 }
/** Whoever got up to watch may change his mind for that long. */
const returnTime = 15_000

/** The robots of a waiting room: they come to people, start games as hosts, and go home. */
export class Robots {
  private joinsAt = Infinity
  private startsAt = Infinity
  /** People who have just got up, and until when a seat stays free for them. */
  private readonly reservedUntil = new Map<Player, number>()

  constructor(private readonly room: Room) {}

  /** They follow a person and make way for others. */
  get areTemporary() {
    return !!this.pause
  }

  reserveSeat(player: Player) {
    this.reservedUntil.set(player, this.room.services.now() + returnTime)
  }

  step() {
    const { room } = this
    if (room.presence.isDeserted && !room.options.residents) this.leaveRoom()
    if (this.mustFreeSeat) this.freeOneSeat()
    else this.joinPlayers()
    this.start()
  }

  /** Once there are enough players, a spectator finds a free seat. */
  private get mustFreeSeat() {
    const { table, kind, presence } = this.room
    return (
      this.areTemporary &&
      table.players.length >= kind.minPlayers &&
      presence.peopleWatching(table).length > 0
    )
  }

  private freeOneSeat() {
    const { room } = this
    const { players } = room.table
    if (room.emptySeat() !== undefined || players.length === room.kind.minPlayers) return
    const guest = [...players].reverse().find(({ player }) => player.isBot && player !== room.host)
    if (guest) room.vacate(guest.player)
  }

  private get pause() {
    const { options, kind } = this.room
    return options.residents ? undefined : (options.robotsEvery ?? kind.robotsEvery)
  }

  private leaveRoom() {
    for (const { player } of this.room.table.sitters) this.room.vacate(player)
  }

  private joinPlayers() {
    const { room, pause } = this
    const now = room.services.now()
    const hasPerson = room.table.sitters.some(({ player }) => !player.isBot)
    const isWanted = pause && hasPerson && this.hasUnreservedSeat(now)
    if (!isWanted) this.joinsAt = Infinity
    else if (this.joinsAt === Infinity) this.joinsAt = now + pause
    else if (now >= this.joinsAt) {
      this.joinsAt = now + pause
      room.addBot()
    }
  }

  /** A free seat that nobody may come back to. */
  private hasUnreservedSeat(now: number) {
    const { table, max } = this.room
    for (const [player, until] of this.reservedUntil)
      if (now > until || !table.spectators.has(player)) this.reservedUntil.delete(player)
    const free = table.seats.slice(0, max).filter((sitter) => !sitter)
    return free.length > this.reservedUntil.size
  }

  private start() {
    const { room } = this
    const { players } = room.table
    const hasPerson = players.some(({ player }) => !player.isBot)
    const isReady =
      players.length >= room.kind.minPlayers &&
      players.every((sitter) => room.isReady(sitter)) &&
      (!room.options.waitsForPeople || hasPerson)
    const pause = room.options.hostPause ?? hostPause[hasPerson ? 'withPeople' : 'alone']
    const now = room.services.now()
    if (!room.kind.newGame || !room.host?.isBot || !isReady) this.startsAt = Infinity
    else if (this.startsAt === Infinity) this.startsAt = now + pause
    else if (now >= this.startsAt) {
      this.startsAt = Infinity
      room.begin()
    }
  }
}
