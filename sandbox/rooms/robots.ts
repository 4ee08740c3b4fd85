import type { Player } from '../world'
import type { Room } from './room'

/** Pause before a robot host starts a game, in ms: time to read the last result. */
const hostPause = { withPeople: 5000, alone: 20_000 }
/** Time for which robots leave a seat free for a player who got up to watch, in ms. */
const returnTime = 15_000

/** Lets robots join and leave a waiting room, and start games as hosts. */
export class Robots {
  private joinsAt = Infinity
  private startsAt = Infinity
  /** Players who have just got up, with the time until which robots leave a seat free for each. */
  private readonly reservedUntil = new Map<Player, number>()

  constructor(private readonly room: Room) {}

  /** Whether robots join real players, and give up their seats to other players. */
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

  /** Whether robots must leave a seat free: real players watch, and enough players have a seat. */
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

  /** Whether there is a free seat that isn't reserved for a player who has just got up. */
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
