import { TeamVotePhase as Phase, TeamVoteRole as Role } from '../../../src/records'
import type { GameHost, Viewer } from '../kind'
import type { BotView } from '../teamVote/bots'
import { Game } from '../teamVote/game'
import type { Rules } from '../teamVote/rules'
import { flag } from '../zroom'
import { drawSwaps, isEvilIn, isLancelot } from './camps'

/** The robots' view of this game, with the seat that holds the sword. */
export interface SwordView extends BotView {
  readonly holder?: number
}

/** A team-vote game with a sword, and with two Lancelots who change sides. */
export class LancelotGame extends Game {
  readonly swaps: readonly number[]
  /** Seat with the sword; undefined while nobody has it. */
  holder?: number
  /** Seat that had the sword before the captain's current choice. */
  lastHolder?: number
  /** Whether the captain or the holder of the sword has made the decision of this phase. */
  isSwordSettled = false
  /** Seat whose mission card the sword turns over: success becomes failure, and failure success. */
  cut?: number
  /** Seat whose mission card was turned over in each finished mission; undefined = none. */
  readonly cuts: (number | undefined)[] = []

  constructor(host: GameHost, now: number, rules: Rules) {
    super(host, now, rules)
    this.swaps = drawSwaps(host.random)
  }

  override isEvil(seat: number) {
    return isEvilIn(this.roleOf(seat), this.round, this.swaps)
  }

  /** Returns the mission card that a Lancelot must play, true = success; otherwise undefined. */
  forcedCard(seat: number) {
    return isLancelot(this.roleOf(seat)) ? !this.isEvil(seat) : undefined
  }

  /** Seats that can get the sword. */
  get receivers() {
    return this.team.filter((seat) => seat !== this.captain)
  }

  /** Seats whose mission cards the holder of the sword can turn over. */
  get targets() {
    return this.team.filter((seat) => seat !== this.holder)
  }

  override stateFor(viewer: Viewer) {
    const { game, ofSeat, beside } = super.stateFor(viewer)
    const taskResult = Object.fromEntries(
      Object.entries(game.taskResult).map(([mission, result]) => [
        mission,
        { ...result, swordCutSeqId: this.cuts[Number(mission) - 1] ?? -1 },
      ]),
    )
    return {
      game: { ...game, taskResult, roleChangeRule: this.swaps.join(''), announce: this.news },
      ofSeat: (seat: number) => ({ ...ofSeat(seat), isSwordHolder: flag(seat === this.holder) }),
      beside,
    }
  }

  /** Robots treat a known Lancelot as evil only while the Lancelot is on the evil side. */
  protected override viewOf(seat: number): SwordView {
    const view = super.viewOf(seat)
    const present = (other: number, role: number) => {
      if (!isLancelot(role)) return role
      return this.isEvil(other) ? Role.knownEvil : Role.hidden
    }
    return {
      ...view,
      seenRoles: new Map([...view.seenRoles].map(([other, role]) => [other, present(other, role)])),
      holder: this.holder,
    }
  }

  private get news() {
    const captain = `${this.captain + 1}号队长`
    if (this.phase === Phase.swordGive) return `${captain}正在选择持剑的队员`
    if (this.phase === Phase.swordConfirm) return `${captain}正在确认持剑的队员`
    return this.phase === Phase.swordCut ? `${this.holder! + 1}号正在决定是否使用宝剑` : ''
  }
}
