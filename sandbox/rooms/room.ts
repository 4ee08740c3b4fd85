import { hostSeat, type TeamVoteRoleSet } from '../../src/records'
import { switches } from '../switches'
import { type GiftGiven, type Player, Refusal } from '../world'
import type { Move, RoomConfig, RoomGame, RoomKind } from './kind'
import { Presence } from './presence'
import { resultFor } from './result'
import { Robots } from './robots'
import type { Services } from './services'
import { leftForGood, Removal, removalText, type Sitter, Table } from './table'

const emptyRoomStays = 60_000
const keptTables = 20

export interface RoomOptions {
  readonly zId: number
  readonly name?: string
  readonly max?: number
  /** Number of robots that belong to the room, and stay there even without real players. */
  readonly residents?: number
  readonly hasRobotStoryteller?: boolean
  /** Number of robots among the spectators. */
  readonly watchers?: number
  /** Whether a robot host waits until a real player has a seat before it starts a game. */
  readonly waitsForPeople?: boolean
  /** Time until a robot host starts a game after all players are ready, in ms. */
  readonly hostPause?: number
  /**
   * Interval at which robots take free seats while a real player has a seat, in ms. These robots
   * give up their seats to real players.
   */
  readonly robotsEvery?: number
  /** Seat whose robot loses its connection now and then. */
  readonly weakSeat?: number
  /** Whether the room stays open when it is empty. */
  readonly isPermanent?: boolean
  readonly hasTestTools?: boolean
}

const firstConfig = (kind: RoomKind, { max = kind.seats }: RoomOptions) => ({
  max: Math.min(max, kind.seats),
  roleData: kind.roleData ?? {},
})

/** A room with its settings and people. It has a `Table` for each of its latest games. */
export class Room {
  readonly zId: number
  isPrivate = false
  max: number
  roleData: TeamVoteRoleSet
  background = 1
  hasShortSpeeches = false
  table: Table
  private firstHost?: Player
  private readonly tables = new Map<number, Table>()
  readonly presence: Presence
  private readonly robots: Robots
  private readonly firstKind: RoomKind
  private usedAt: number
  /** Players whom the host has muted. */
  readonly muted = new Set<Player>()
  /** Robots that watch. */
  readonly watchers: Set<Player>

  constructor(
    public kind: RoomKind,
    readonly options: RoomOptions,
    readonly services: Services,
    private readonly nextGId: () => number,
  ) {
    this.zId = options.zId
    this.firstKind = kind
    ;({ max: this.max, roleData: this.roleData } = firstConfig(kind, options))
    this.usedAt = services.wallTime()
    this.watchers = new Set(Array.from({ length: options.watchers ?? 0 }, () => services.newBot()))
    this.presence = new Presence(this)
    this.table = this.newTable()
    this.robots = new Robots(this)
    if (options.hasRobotStoryteller) this.addBot(hostSeat)
    for (let i = 0; i < (options.residents ?? 0); i++) this.addBot()
  }

  get name() {
    return this.options.name ?? this.kind.name(this.max)
  }

  /**
   * Host of the room: the storyteller or, in rooms without a storyteller's seat, normally the first
   * player who joined.
   */
  get host(): Player | undefined {
    return this.kind.hasStoryteller ? this.table.seats[hostSeat]?.player : this.firstHost
  }

  get allTables() {
    return [...this.tables.values()]
  }

  tableOf(gId: number) {
    return this.tables.get(gId)
  }

  /** Whether the room can be closed: not permanent, and without a real player for a while. */
  get isAbandoned() {
    return this.isUnused && !this.options.isPermanent
  }

  private get isUnused() {
    return this.services.wallTime() - this.usedAt > emptyRoomStays
  }

  get isFull() {
    return this.freeSeat() === undefined
  }

  get canBeJoined() {
    return !this.table.isRunning && !this.isFull
  }

  /**
   * Players who keep their seats when a real player joins. During a game, these are all players;
   * before a game, temporary robots give up their seats.
   */
  get settled() {
    const { isRunning, players } = this.table
    return isRunning ? players : players.filter((sitter) => !this.makesWay(sitter))
  }

  isReady({ player, isReady }: Sitter) {
    return isReady || player === this.host
  }

  join(player: Player) {
    const { table } = this
    const sitter = table.sitterOf(player)
    if (sitter) {
      sitter.hasJoined = true
      this.presence.noteActivity(table, player)
      return
    }
    if (table.isRunning) {
      const why = table.removed.get(player)
      throw new Refusal(500, why ? removalText(why) : '游戏已经开始，无法加入')
    }
    const seat = this.kind.seatToJoin?.(this) ?? this.freeSeat()
    if (seat === undefined) throw new Refusal(500, '房间已满')
    this.seat(player, seat)
  }

  spectate(player: Player) {
    const { table } = this
    const keepsSeat = table.isRunning || !switches.unseatsSpectators
    if (keepsSeat && table.sitterOf(player)?.hasJoined) return
    this.vacate(player)
    table.removed.delete(player)
    table.spectators.set(player, this.services.wallTime())
  }

  /** Moves a spectator to a seat. */
  sitDown(player: Player, seat: number) {
    const { table } = this
    if (table.sitterOf(player)) return
    if (table.isRunning) throw new Refusal(500, '游戏已经开始，无法入座')
    if (!this.isFree(seat)) throw new Refusal(500, '该座位不可用')
    this.seat(player, seat)
  }

  standUp(player: Player) {
    if (this.table.isRunning && this.table.sitterOf(player)) {
      throw new Refusal(451, '游戏进行中，无法离开座位')
    }
    if (this.table.sitterOf(player)) this.robots.reserveSeat(player)
    this.vacate(player)
    this.spectate(player)
  }

  leave(table: Table, player: Player) {
    if (table.isRunning && table.sitterOf(player)) throw new Refusal(451, '游戏进行中，无法退出')
    if (table === this.table) return this.vacate(player)
    // A player who leaves a finished game also gives up the seat that is kept for the next one.
    table.spectators.delete(player)
    const sitter = table.sitterOf(player)
    if (sitter) sitter.seenAt = leftForGood
    if (this.table.sitterOf(player)?.hasJoined === false) this.vacate(player)
  }

  /** Call when an account is deleted. In most running games, a robot plays on for the player. */
  forget(player: Player) {
    const sitter = this.table.sitterOf(player)
    if (sitter && this.table.isRunning) sitter.seenAt = leftForGood
    else this.vacate(player)
  }

  ready(player: Player) {
    const sitter = this.table.sitterOf(player)
    if (!sitter || this.table.game) throw new Refusal(500, '当前无法准备')
    sitter.isReady = true
  }

  start(player: Player) {
    this.checkHost(player)
    if (!this.kind.newGame) throw new Refusal(500, '该游戏暂未开放')
    const { players } = this.table
    const online = players.filter((sitter) => !this.presence.isOffline(sitter))
    if (online.length < this.kind.minPlayers || !online.every((sitter) => this.isReady(sitter))) {
      throw new Refusal(500, '有玩家未准备/房间玩家不足')
    }
    for (const sitter of players.filter((sitter) => !online.includes(sitter))) {
      this.remove(sitter.player, Removal.offline)
    }
    this.begin()
  }

  kick(host: Player, player: Player) {
    const isRobotWatching = this.watchers.has(player)
    const isWatching = isRobotWatching || this.table.spectators.has(player)
    if (!(this.kind.kicksSpectators && isWatching && host === this.host)) this.checkHost(host)
    if (isRobotWatching) {
      this.watchers.delete(player)
      return
    }
    if (player === host || !(this.table.sitterOf(player) || this.table.has(player))) {
      throw new Refusal(500, '该玩家不在房间')
    }
    this.remove(player, Removal.kicked)
  }

  handOver(host: Player, player: Player) {
    this.checkHost(host)
    const seat = this.table.seatOf(player)
    const { hasStoryteller, hasRobotHosts } = this.kind
    if (seat === undefined || (player.isBot && hasStoryteller && !hasRobotHosts))
      throw new Refusal(500, '不能转交给该玩家')
    if (!hasStoryteller) this.firstHost = player
    else {
      const { seats } = this.table
      ;[seats[seat], seats[hostSeat]] = [seats[hostSeat], seats[seat]]
    }
  }

  configure(host: Player, config: RoomConfig) {
    this.checkHost(host)
    if (this.settled.length > config.max) {
      throw new Refusal(500, '房间人数已超过所选人数')
    }
    this.resize(config)
  }

  private resize({ max, roleData }: RoomConfig) {
    const { seats } = this.table
    this.max = max
    this.roleData = roleData ?? this.roleData
    // Move players from seats that don't exist any more in the resized room to free seats.
    const locked = hostSeat - max
    for (const sitter of seats.splice(max, locked, ...Array<undefined>(locked))) {
      const seat = sitter && (this.makesWay(sitter) ? this.emptySeat() : this.freeSeat())
      if (seat !== undefined) seats[seat] = sitter
    }
  }

  /** Changes the room's type. Its people stay and wait for the next game. */
  changeKind(host: Player, kind: RoomKind) {
    this.checkHost(host)
    if (!kind.newGame) throw new Refusal(500, '该游戏暂未开放')
    this.configure(host, { max: kind.seats, roleData: kind.roleData ?? {} })
    this.kind = kind
  }

  /** Restores the room's original settings. Called when real players have been away for a while. */
  private restore() {
    const { firstKind, options } = this
    this.kind = firstKind
    this.resize(firstConfig(firstKind, options))
    this.isPrivate = false
    this.hasShortSpeeches = false
    this.background = 1
    this.muted.clear()
    this.usedAt = this.services.wallTime()
  }

  checkHost(player: Player) {
    if (player !== this.host) throw new Refusal(500, '只有房主可以更改房间配置')
    if (this.table.isRunning) throw new Refusal(500, '游戏进行中，无法更改')
  }

  play(table: Table, player: Player, move: Move) {
    const seat = table.seatOf(player)
    if (!table.game || seat === undefined) throw new Refusal(500, '你不在游戏中')
    table.game.play(seat, move)
  }

  addBot(seat = this.emptySeat()) {
    if (this.table.game || seat === undefined) throw new Refusal(500, '没有空座位')
    this.seat(this.services.newBot(), seat)
  }

  showGift(table: Table, given: GiftGiven) {
    table.showGift(given, this.kind.hostTitle)
    this.kind.takeGift?.(this, given)
    const { giftEvent: event } = this.kind
    if (!event) return
    for (const player of this.presence.audience(table))
      this.services.push(player, { event, content: table.messages.newestFor(player) })
  }

  /** Ends the running game without a result, and lets the room wait for a new one. */
  abort() {
    if (!this.table.isRunning) return
    this.table.game = undefined
    this.table.messages.clear()
    this.table.knowsRoles.clear()
  }

  /** Advances the running game. In a waiting room, removes absent players and lets robots act. */
  step() {
    const { table } = this
    if (!this.presence.isDeserted) this.usedAt = this.services.wallTime()
    if (table.game) {
      table.game.step(this.services.now())
      if (table.game.isOver) this.finish(table, table.game)
    } else {
      for (const player of this.presence.longAbsent()) this.remove(player, Removal.offline)
      this.robots.step()
      if (this.isUnused && this.options.isPermanent) this.restore()
    }
  }

  begin() {
    const { table, services, kind } = this
    const sitterAt = (seat: number) => table.seats[seat]!
    const seats = [...table.seats.keys()].filter((seat) => table.seats[seat])
    table.startedAt = services.now()
    table.game = kind.newGame!(
      {
        seats: seats.filter((seat) => seat !== hostSeat),
        roleData: this.roleData,
        random: services.random,
        isAuto: (seat) => sitterAt(seat).player.isBot || this.presence.isOffline(sitterAt(seat)),
        hasShortSpeeches: () => this.hasShortSpeeches,
        charge: (seat, what, price) =>
          services.charge(sitterAt(seat).player, `${table.gId} ${what}`, price),
        takeTimeCard: (seat) => services.takeTimeCard(sitterAt(seat).player),
        post: (kind, text, rest) => table.messages.post(kind, text, rest),
      },
      services.now(),
      { room: this, table },
    )
  }

  vacate(player: Player) {
    const { table } = this
    table.drop(player)
    if (this.firstHost && table.sitterOf(this.firstHost)) return
    const people = table.sitters.filter((sitter) => !sitter.player.isBot)
    const heir = people.find((sitter) => !this.presence.isOffline(sitter)) ?? table.sitters[0]
    this.firstHost = heir?.player
  }

  /** Removes a player, whose phone gets the reason `why` with its next poll at the latest. */
  remove(player: Player, why: number) {
    const { table } = this
    if (table.sitterOf(player) || table.has(player)) table.removed.set(player, why)
    this.vacate(player)
  }

  /** Returns the first seat on which nobody sits; undefined if there is none. */
  emptySeat() {
    const seat = this.table.seats.slice(0, this.max).findIndex((sitter) => !sitter)
    return seat < 0 ? undefined : seat
  }

  private newTable() {
    const table = new Table(this.nextGId())
    this.tables.set(table.gId, table)
    const [oldest] = this.tables.keys()
    if (this.tables.size > keptTables) this.tables.delete(oldest)
    return table
  }

  private makesWay({ player }: Sitter) {
    return player.isBot && this.robots.areTemporary
  }

  private isFree(seat: number) {
    const sitter = this.table.seats[seat]
    const exists = Number.isInteger(seat) && seat >= 0 && seat < this.max
    const isStorytellers = !!this.kind.hasStoryteller && seat === hostSeat
    return (exists || isStorytellers) && (!sitter || this.makesWay(sitter))
  }

  /** Returns a seat for a real player: an empty one, or one that a robot gives up. */
  private freeSeat() {
    return (
      this.emptySeat() ?? [...this.table.seats.keys()].slice(0, this.max).find(this.isFree, this)
    )
  }

  private seat(player: Player, seat: number) {
    const { table } = this
    table.drop(player)
    table.removed.delete(player)
    table.seats[seat] = {
      player,
      isReady: player.isBot,
      hasJoined: true,
      seenAt: this.services.wallTime(),
    }
    // A real player who joins replaces a robot as host, except in rooms with permanent robots.
    const givesWay = this.firstHost?.isBot && !player.isBot && !this.options.residents
    if (!this.firstHost || givesWay) this.firstHost = player
  }

  private finish(table: Table, game: RoomGame) {
    const { services, kind } = this
    for (const [seat, sitter] of table.seats.entries()) {
      const score = sitter && game.scoreOf(seat)
      if (score) table.medals.set(sitter.player, services.addGame(sitter.player, score))
    }
    services.archive({ room: this, table })
    this.table = this.newTable()
    const now = services.wallTime()
    table.seats.forEach((sitter, seat) => {
      if (!sitter) return
      const { player } = sitter
      const { isBot } = player
      const seenAt = sitter.seenAt === leftForGood ? leftForGood : now
      this.table.seats[seat] = { player, isReady: isBot, hasJoined: isBot, seenAt }
    })
    if (!kind.resultEvent) return
    for (const player of this.presence.audience(table)) {
      const content = resultFor({ room: this, table }, player)
      services.push(player, { event: kind.resultEvent, content })
    }
  }
}
