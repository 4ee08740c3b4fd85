import { TeamVotePhase as Phase, TeamVoteRole as Role } from '../../../src/records'
import type { GameHost, Viewer } from '../kind'
import type { BotView } from '../teamVote/bots'
import { Game } from '../teamVote/game'
import type { Rules } from '../teamVote/rules'
import { flag } from '../zroom'
import { drawSwaps, isEvilIn, isLancelot } from './camps'

/** What a robot knows beside the common game. */
export interface SwordView extends BotView {
  readonly holder?: number
}

/** A game with a sword and two Lancelots who change sides. */
export class LancelotGame extends Game {
  readonly swaps: readonly number[]
  /** The seat with the sword, from its gift to the end of the team. */
  holder?: number
  /** Who had it when this phase began. */
  lastHolder?: number
  /** The captain or the holder has made his choice in this phase. */
  isSwordSettled = false
  /** The seat whose card the holder turns round. */
  cut?: number
  /** The same for each finished mission; nothing = the sword rested. */
  readonly cuts: (number | undefined)[] = []

  constructor(host: GameHost, now: number, rules: Rules) {
    super(host, now, rules)
    this.swaps = drawSwaps(host.random)
  }

  override isEvil(seat: number) {
    return isEvilIn(this.roleOf(seat), this.round, this.swaps)
  }

  /** A Lancelot plays the card of his present side, and no other. */
  forcedCard(seat: number) {
    return isLancelot(this.roleOf(seat)) ? !this.isEvil(seat) : undefined
  }

  /** Whoever can get the sword. */
  get receivers() {
    return this.team.filter((seat) => seat !== this.captain)
  }

  /** Whose cards the holder can turn round. */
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

  /** A robot knows the Lancelot whom it sees by the side on which he plays now. */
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
