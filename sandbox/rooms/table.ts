import { hostSeat, type MedalNoticeItem, waitingPhase } from '../../src/records'
import type { GiftGiven, Player } from '../world'
import type { RoomGame, Viewer } from './kind'
import { Messages } from './messages'

/** Instead of the time of a last poll: he has left for good. */
export const leftForGood = 0

export interface Sitter {
  readonly player: Player
  isReady: boolean
  /** A player of the last game keeps his seat until he joins or is given up. */
  hasJoined: boolean
  /** wall-clock time of the last poll */
  seenAt: number
}

export const Removal = { kicked: 440, offline: 441 } as const

/** As the app tells it: whoever was removed while he did something reads one reason. */
export const removalText = (why: number | undefined) => {
  if (why === Removal.kicked) return '您已被踢出房间'
  return why === Removal.offline ? '因长时间离线，您已离开房间' : '你不在该房间'
}

/** One game of a room with its people, from the wait before it to its result. */
export class Table {
  /** By seat number; the last one is the storyteller's. */
  readonly seats: (Sitter | undefined)[] = Array<undefined>(hostSeat + 1).fill(undefined)
  /** Spectators by the wall-clock time of their last poll. */
  readonly spectators = new Map<Player, number>()
  readonly removed = new Map<Player, number>()
  readonly messages = new Messages()
  /** Testers who had the roles shown. */
  readonly knowsRoles = new Set<Player>()
  /** What the game brought its players. */
  readonly medals = new Map<Player, readonly MedalNoticeItem[]>()
  game?: RoomGame
  startedAt = 0

  constructor(readonly gId: number) {}

  get phase(): number {
    return this.game?.phase ?? waitingPhase
  }

  get isRunning() {
    return !!this.game && !this.game.isOver
  }

  /** Everybody with a seat, the storyteller too. */
  get sitters() {
    return this.seats.filter((sitter) => sitter !== undefined)
  }

  get players() {
    return this.seats.slice(0, hostSeat).filter((sitter) => sitter !== undefined)
  }

  seatOf(player: Player): number | undefined {
    const seat = this.seats.findIndex((sitter) => sitter?.player === player)
    return seat < 0 ? undefined : seat
  }

  sitterOf(player: Player) {
    return this.sitters.find((sitter) => sitter.player === player)
  }

  viewerOf(player: Player): Viewer {
    return { seat: this.seatOf(player), knowsRoles: this.knowsRoles.has(player) }
  }

  /** Is the player here, seated or watching? */
  has(player: Player) {
    return !!this.sitterOf(player)?.hasJoined || this.spectators.has(player)
  }

  /** Can he leave? Also a seat that is only kept can be given up. */
  holds(player: Player) {
    const sitter = this.sitterOf(player)
    return sitter ? sitter.seenAt !== leftForGood : this.spectators.has(player)
  }

  showGift(given: GiftGiven, hostTitle?: (host: Player) => string) {
    const nameOf = (player: Player) => this.nameOf(player, hostTitle)
    this.messages.postGift(given, nameOf(given.from), nameOf(given.to))
    const seat = this.seatOf(given.to)
    if (seat !== undefined) this.game?.takeGift?.(seat, given.gift.name, given.count)
  }

  drop(player: Player) {
    const seat = this.seatOf(player)
    if (seat !== undefined) this.seats[seat] = undefined
    this.spectators.delete(player)
  }

  private nameOf(player: Player, hostTitle?: (host: Player) => string) {
    const seat = this.seatOf(player)
    if (seat === hostSeat) return hostTitle?.(player) ?? '说书人'
    return seat === undefined ? `[观众]${player.record.userBase.nickName}` : `${seat + 1}号玩家`
  }
}
