import { TeamVoteRole as Role, type TeamVoteRoleSet } from '../../src/records'
import { type Player, Refusal } from '../world'
import { Game } from './game'
import { defaultRoleSet, isEvil, maxPlayers, minPlayers, type RoleConfig } from './lineUp'
import type { Move } from './moves'
import type { Services } from './services'
import { Removal, type Sitter, Table } from './table'

/** Without a poll for that long a player counts as offline … */
const offlineAfter = 15_000
/** … and loses his seat as long as no game runs. */
const givenUpAfter = 120_000
/** Time for everybody to see that all are ready before a robot host starts. */
const botHostPause = 20_000
const emptyRoomStays = 60_000
const keptTables = 20

export interface RoomOptions {
  readonly zId: number
  readonly name?: string
  readonly max?: number
  /** Rooms of other kinds than the flagship's can be opened and joined, but not played in. */
  readonly zType?: number
  readonly gameType?: number
  /** Robots that live here and play on without people. */
  readonly residents?: number
  /** The room stays when it is empty. */
  readonly isPermanent?: boolean
}

/** A flagship team-vote room: its settings and one table after the other. */
export class Room {
  readonly zType: number
  readonly gameType: number
  readonly zId: number
  readonly name: string
  isPrivate = false
  max: number
  roleData: TeamVoteRoleSet = defaultRoleSet
  background = 1
  hasShortSpeeches = false
  host?: Player
  table: Table
  private readonly tables = new Map<number, Table>()
  private startsAt = Infinity
  private usedAt: number

  constructor(
    readonly options: RoomOptions,
    private readonly services: Services,
    private readonly nextGId: () => number,
  ) {
    this.zId = options.zId
    this.zType = options.zType ?? 0
    this.gameType = options.gameType ?? 1
    this.max = options.max ?? maxPlayers
    this.name = options.name ?? `5-${this.max}人Tolvane房`
    this.usedAt = services.wallTime()
    this.table = this.newTable()
    for (let i = 0; i < (options.residents ?? 0); i++) this.addBot()
  }

  tableOf(gId: number) {
    return this.tables.get(gId)
  }

  /** Nobody has been here for a while, and nobody needs to find the room again. */
  get isAbandoned() {
    const isOld = this.services.wallTime() - this.usedAt > emptyRoomStays
    return isOld && !this.options.isPermanent
  }

  /** The only kind in which a game can be played. */
  get isFlagship() {
    return this.zType === 0 && this.gameType === 1
  }

  get canBeJoined() {
    return !this.table.isRunning && this.table.sitters.length < this.max
  }

  isOffline({ player, seenAt }: Sitter) {
    return !player.isBot && this.services.wallTime() - seenAt > offlineAfter
  }

  activeSpectators({ spectators }: Table) {
    const since = this.services.wallTime() - offlineAfter
    return [...spectators].filter(([, seenAt]) => seenAt >= since).map(([player]) => player)
  }

  isReady({ player, isReady }: Sitter) {
    return isReady || player === this.host
  }

  /** Notes a poll: the player is still there. */
  see(table: Table, player: Player) {
    const sitter = table.sitterOf(player)
    if (sitter) sitter.seenAt = this.services.wallTime()
    else if (table.spectators.has(player)) table.spectators.set(player, this.services.wallTime())
  }

  join(player: Player) {
    const { table } = this
    const sitter = table.sitterOf(player)
    if (sitter) {
      sitter.hasJoined = true
      this.see(table, player)
      return
    }
    if (table.isRunning) throw new Refusal(500, '游戏已经开始，无法加入')
    const seat = this.freeSeat()
    if (seat === undefined) throw new Refusal(500, '房间已满')
    this.seat(player, seat)
  }

  spectate(player: Player) {
    const { table } = this
    if (table.sitterOf(player)?.hasJoined) return
    table.drop(player)
    table.removed.delete(player)
    table.spectators.set(player, this.services.wallTime())
  }

  /** A spectator takes a seat. */
  sitDown(player: Player, seat: number) {
    const { table } = this
    if (table.sitterOf(player)) return
    if (table.isRunning) throw new Refusal(500, '游戏已经开始，无法入座')
    const isFree = seat >= 0 && seat < this.max && !table.seats[seat]
    if (!isFree) throw new Refusal(500, '该座位不可用')
    this.seat(player, seat)
  }

  standUp(player: Player) {
    if (this.table.isRunning && this.table.sitterOf(player)) {
      throw new Refusal(451, '游戏进行中，无法离开座位')
    }
    this.vacate(player)
    this.spectate(player)
  }

  leave(table: Table, player: Player) {
    if (table.isRunning && table.sitterOf(player)) throw new Refusal(451, '游戏进行中，无法退出')
    if (table === this.table) return this.vacate(player)
    // Who leaves after the end of a game gives up the seat kept for the next one.
    table.spectators.delete(player)
    if (this.table.sitterOf(player)?.hasJoined === false) this.vacate(player)
  }

  ready(player: Player) {
    const sitter = this.table.sitterOf(player)
    if (!sitter || this.table.game) throw new Refusal(500, '当前无法准备')
    sitter.isReady = true
  }

  start(player: Player) {
    this.checkHost(player)
    if (!this.isFlagship) throw new Refusal(500, '该游戏暂未开放')
    const { table } = this
    const online = table.sitters.filter((sitter) => !this.isOffline(sitter))
    if (online.length < minPlayers || !online.every((sitter) => this.isReady(sitter))) {
      throw new Refusal(500, '有玩家未准备/房间玩家不足')
    }
    for (const sitter of table.sitters.filter((sitter) => !online.includes(sitter))) {
      this.remove(sitter.player, Removal.offline)
    }
    this.begin()
  }

  kick(host: Player, player: Player) {
    this.checkHost(host)
    if (player === host || !(this.table.sitterOf(player) || this.table.has(player))) {
      throw new Refusal(500, '该玩家不在房间')
    }
    this.remove(player, Removal.kicked)
  }

  handOver(host: Player, player: Player) {
    this.checkHost(host)
    if (!this.table.sitterOf(player) || player.isBot) throw new Refusal(500, '不能转交给该玩家')
    this.host = player
  }

  configure(host: Player, { max, roleData }: RoleConfig) {
    this.checkHost(host)
    const { seats, sitters } = this.table
    if (sitters.length > max) throw new Refusal(500, '房间人数已超过所选人数')
    this.max = max
    this.roleData = roleData
    // Whoever sits on a seat that is now locked moves to a free one.
    for (const sitter of seats.splice(max, maxPlayers, ...Array<undefined>(maxPlayers - max))) {
      if (sitter) seats[this.freeSeat()!] = sitter
    }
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

  addBot() {
    const seat = this.freeSeat()
    if (this.table.game || seat === undefined) throw new Refusal(500, '没有空座位')
    this.seat(this.services.newBot(), seat)
  }

  /** Back to the wait before the game. */
  abort() {
    if (!this.table.isRunning) return
    this.table.game = undefined
    this.table.messages.clear()
    this.table.knowsRoles.clear()
  }

  /** Plays on until now and clears up after players who are gone. */
  step() {
    const { table } = this
    if (table.sitters.length || this.activeSpectators(table).length) {
      this.usedAt = this.services.wallTime()
    }
    if (table.game) {
      table.game.step(this.services.now())
      if (table.game.isOver) this.finish(table, table.game)
    } else {
      this.giveUpLostPlayers()
      this.startAsBot()
    }
  }

  private newTable() {
    const table = new Table(this.nextGId())
    this.tables.set(table.gId, table)
    const [oldest] = this.tables.keys()
    if (this.tables.size > keptTables) this.tables.delete(oldest)
    return table
  }

  private freeSeat() {
    const seat = this.table.seats.slice(0, this.max).findIndex((sitter) => !sitter)
    return seat < 0 ? undefined : seat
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
    if (!this.host || (this.host.isBot && !this.options.residents)) this.host = player
  }

  private vacate(player: Player) {
    const { table } = this
    table.drop(player)
    const people = table.sitters.filter((sitter) => !sitter.player.isBot)
    if (!people.length && !this.options.residents) table.seats.fill(undefined)
    if (this.host && table.sitterOf(this.host)) return
    const heir = people.find((sitter) => !this.isOffline(sitter)) ?? table.sitters[0]
    this.host = heir?.player
  }

  private remove(player: Player, why: number) {
    if (this.table.has(player)) this.table.removed.set(player, why)
    this.vacate(player)
  }

  private begin() {
    const { table, services } = this
    const sitterAt = (seat: number) => table.seats[seat]!
    table.game = new Game(
      [...table.seats.keys()].filter((seat) => table.seats[seat]),
      this.roleData,
      {
        random: services.random,
        isAuto: (seat) => sitterAt(seat).player.isBot || this.isOffline(sitterAt(seat)),
        hasShortSpeeches: () => this.hasShortSpeeches,
        charge: (seat, price) => services.charge(sitterAt(seat).player, price),
        post: (kind, text, seats) => table.messages.post(kind, text, { seats }),
      },
      services.now(),
    )
  }

  private finish(table: Table, game: Game) {
    for (const seat of game.seats) {
      const role = game.roleOf(seat)
      this.services.addGame(table.seats[seat]!.player, {
        isWin: isEvil(role) !== game.outcome!.isGoodWin,
        experience: experienceOf(game),
        hasHitMerlin: role === Role.assassin && !!game.knifeResult?.isMerlin,
      })
    }
    this.table = this.newTable()
    const seenAt = this.services.wallTime()
    table.seats.forEach((sitter, seat) => {
      const { player } = sitter ?? {}
      if (!player) return
      const { isBot } = player
      this.table.seats[seat] = { player, isReady: isBot, hasJoined: isBot, seenAt }
    })
  }

  private giveUpLostPlayers() {
    const since = this.services.wallTime() - givenUpAfter
    for (const { player, seenAt } of this.table.sitters) {
      if (!player.isBot && seenAt < since) this.remove(player, Removal.offline)
    }
  }

  private startAsBot() {
    const { sitters } = this.table
    const isFullyReady = sitters.length >= minPlayers && sitters.every((s) => this.isReady(s))
    if (!this.host?.isBot || !isFullyReady) this.startsAt = Infinity
    else if (this.startsAt === Infinity) this.startsAt = this.services.now() + botHostPause
    else if (this.services.now() >= this.startsAt) {
      this.startsAt = Infinity
      this.begin()
    }
  }
}

/** Everybody gains by the size of the game, win or lose. */
export const experienceOf = ({ seats }: Game) => 2 * seats.length
