import { hostSeat, type MedalNoticeItem, waitingPhase } from '../../src/records'
import type { GiftGiven, Player } from '../world'
import type { RoomGame, Viewer } from './kind'
import { Messages } from './messages'

/** Value of `seenAt` for a player who has left for good. */
export const leftForGood = 0

export interface Sitter {
  readonly player: Player
  isReady: boolean
  /** Whether the player has joined this game. Until then, the room only keeps the seat. */
  hasJoined: boolean
  /** Real time of the player's last request, in ms since 1970. */
  seenAt: number
}

export const Removal = { kicked: 440, offline: 441 } as const

/** Returns the reason for a removal, in the words that the app itself uses. */
export const removalText = (why: number | undefined) => {
  if (why === Removal.kicked) return '您已被踢出房间'
  return why === Removal.offline ? '因长时间离线，您已离开房间' : '你不在该房间'
}

/** One game in a room with its people, from the wait before the game to its result. */
export class Table {
  /** Players by seat number. The last seat is the storyteller's. */
  readonly seats: (Sitter | undefined)[] = Array<undefined>(hostSeat + 1).fill(undefined)
  /** Spectators, with the real time of their last request. */
  readonly spectators = new Map<Player, number>()
  readonly removed = new Map<Player, number>()
  readonly messages = new Messages()
  /** Testers who have revealed all roles. */
  readonly knowsRoles = new Set<Player>()
  /** Medals that players have earned by this game. */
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

  /** All players with a seat, including the storyteller. */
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

  /** Whether the player has joined this game or watches it. */
  has(player: Player) {
    return !!this.sitterOf(player)?.hasJoined || this.spectators.has(player)
  }

  /** Whether the player has a seat or watches, and hasn't left the game yet. */
  canLeave(player: Player) {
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
