import {
  MessageType,
  type TakenSeat,
  type TeamVoteCourse,
  TeamVotePhase as Phase,
  TeamVoteRole as Role,
} from '../../../src/records'
import { Refusal } from '../../world'
import { type BotView, robotAssassinationVote } from './bots'
import { oneOf } from '../chance'
import type { GameHost, Move, RoomGame, Viewer } from '../kind'
import type { AssassinationChoice, AssassinationResult } from './assassination'
import { isEvil } from './lineUp'
import { missionsToWin, teamSize } from './missions'
import type { Ending, Mission, Outcome } from './outcome'
import { resultFor } from './result'
import type { Rules } from './rules'
import { stateFor, taskResults } from './state'

/** A proposal of the evil camp to assassinate Merlin before the missions are over. */
interface EarlyAssassination {
  readonly proposer: number
  readonly agreed: Set<number>
  isPassed: boolean
  due: number
}

const second = 1000
const pauseBetweenProposals = 180 * second

export class Game implements RoomGame {
  phase: number = Phase.start
  endsAt = 0
  now: number
  captain: number
  team: readonly number[] = []
  isTeamSet = false
  isTeamChanged = false
  /** Whether this team proposal is the mission's last: if players reject it, the evil camp wins. */
  isForced = false
  readonly votes = new Map<number, boolean>()
  /** Mission cards by seat, true = success. */
  readonly cards = new Map<number, boolean>()
  readonly missions: readonly Mission[]
  /** Number of the current mission, from 1. */
  round = 1
  roles: ReadonlyMap<number, number> = new Map()
  offers: readonly { readonly roleId: number; readonly price: number }[] = []
  readonly bought = new Map<number, number>()
  /** Seats that buy one of the offered roles if a robot plays for them. */
  buyers: readonly number[] = []
  speakers: number[] = []
  speaker = -1
  isSpeechOver = false
  hasExtraTime = false
  /** Seats that have held the goddess: the first holder, then each checked player. */
  goddesses: number[] = []
  checked?: number
  readonly attempts = new Map<number, AssassinationChoice>()
  assassinationResult?: AssassinationResult
  outcome?: Outcome
  private earlyAssassination?: EarlyAssassination
  private readonly earlyAssassinationProposedAt = new Map<number, number>()
  private since = 0
  /** Time of each seat's next move, if a robot plays for the seat. */
  private readonly reactsAt = new Map<number, number>()

  constructor(
    readonly host: GameHost,
    now: number,
    readonly rules: Rules,
  ) {
    this.now = now
    this.captain = oneOf(this.seats, host.random)
    this.missions = [1, 2, 3, 4, 5].map((round) => ({
      teamSize: teamSize(this.seats.length, round),
      proposals: [],
    }))
    this.enter(Phase.start)
  }

  get seats() {
    return this.host.seats
  }

  get mission() {
    return this.missions[this.round - 1]
  }

  get freeOffers() {
    const taken = [...this.bought.values()]
    return this.offers.map(({ roleId }) => roleId).filter((role) => !taken.includes(role))
  }

  get evilSeats() {
    return this.seats.filter((seat) => this.isEvil(seat))
  }

  /** Seat with the goddess; -1 = none. The checked player gets it when `goddessResult` ends. */
  get goddess() {
    return this.goddesses.at(this.phase === Phase.goddessResult ? -2 : -1) ?? -1
  }

  get isOver() {
    return this.phase === Phase.over
  }

  roleOf(seat: number) {
    return this.roles.get(seat) ?? 0
  }

  isEvil(seat: number) {
    return isEvil(this.roleOf(seat))
  }

  /** Seats that may propose an early assassination, and vote on it. */
  get plotters() {
    return this.seats.filter((seat) => isEvil(this.roleOf(seat)))
  }

  /** Returns the price of a player's assassination attempt in diamonds. The assassin's is free. */
  attemptPriceOf(seat: number) {
    return this.isEvil(seat) && this.roleOf(seat) !== this.rules.assassin ? 10 : 0
  }

  /** Returns the role that a viewer sees on a seat. `viewer` is undefined for spectators. */
  seenBy(viewer: number | undefined, seat: number) {
    const role = this.roleOf(seat)
    // Before the assassination, the evil players discuss in public: everybody sees who they are.
    const isPublic = this.isOver || (this.phase >= Phase.evilDiscussion && this.isEvil(seat))
    if (viewer === seat || isPublic) return role
    return this.rules.seenAtDeal(viewer === undefined ? 0 : this.roleOf(viewer), role)
  }

  countMissions(isSuccess: boolean) {
    return this.missions.filter((mission) => mission.isSuccess === isSuccess).length
  }

  log(text: string) {
    this.host.post(MessageType.log, text)
  }

  /** Carries out everything that was due until `now`, in the right order. */
  step(now: number) {
    for (let next = this.nextEvent(); next.at <= now; next = this.nextEvent()) {
      this.now = Math.max(this.now, next.at)
      next.run()
    }
    this.now = Math.max(this.now, now)
  }

  play(seat: number, move: Move) {
    this.make(seat, move, (price) => this.host.charge(seat, JSON.stringify(move), price))
    this.endWhenAllActed()
  }

  /** Ends the whole phase as if its time were up, including speeches that haven't begun. */
  skipPhase() {
    if (this.isOver) return
    if (this.phase === Phase.speeches || this.phase === Phase.evilDiscussion) this.speakers = []
    this.endPhase()
  }

  stateFor(viewer: Viewer) {
    return stateFor(this, viewer)
  }

  resultFor({ seat }: Viewer, players: readonly TakenSeat[]) {
    return resultFor(this, seat, players)
  }

  replay(): TeamVoteCourse {
    return {
      gameUserCount: this.seats.length,
      taskResult: taskResults(this.missions),
      goddesCheckList: this.goddesses,
      killAttackList: this.assassinationResult?.marks ?? [],
    }
  }

  /** Whether the player's assassination attempt hit Merlin, even if another attempt decided. */
  hasFoundMerlin(seat: number) {
    const marks = this.assassinationResult?.marks ?? []
    return marks.some(
      ({ launchAttackSeqId, acceptAttackRoleId }) =>
        launchAttackSeqId === seat && acceptAttackRoleId === Role.merlin,
    )
  }

  /** Returns the score. Experience depends on the number of players; finding Merlin doubles it. */
  scoreOf(seat: number) {
    const share = 2 * this.seats.length
    return {
      isWin: this.isEvil(seat) !== this.outcome!.isGoodWin,
      experience: this.hasFoundMerlin(seat) ? 2 * share : share,
      hasHitMerlin:
        this.roleOf(seat) === this.rules.assassin && !!this.assassinationResult?.isMerlin,
    }
  }

  finish(isGoodWin: boolean, ending: Ending) {
    this.outcome = { isGoodWin, ending }
    this.log(isGoodWin ? '<!好人阵营胜利!>' : '<$坏人阵营胜利$>')
    return Phase.over
  }

  canProposeAssassination(seat: number) {
    const isInMissions = this.phase >= Phase.captainPicks && this.phase <= Phase.goddessResult
    return isInMissions && this.plotters.includes(seat) && !this.earlyAssassination?.isPassed
  }

  /** Returns the seconds until a player may propose an early assassination again. */
  proposalPauseOf(seat: number) {
    const proposedAt = this.earlyAssassinationProposedAt.get(seat) ?? -Infinity
    return Math.max(0, Math.ceil((proposedAt + pauseBetweenProposals - this.now) / second))
  }

  proposeAssassination(seat: number) {
    if (!this.canProposeAssassination(seat)) throw new Refusal(500, '现在不能发起刺杀')
    if (this.proposalPauseOf(seat)) throw new Refusal(500, '3分钟内只能发起一次刺杀，请等待')
    if (this.earlyAssassination) throw new Refusal(500, '队友已发起刺杀提议')
    this.earlyAssassinationProposedAt.set(seat, this.now)
    this.earlyAssassination = {
      proposer: seat,
      agreed: new Set([seat]),
      isPassed: false,
      due: this.now + 30 * second,
    }
    const others = this.plotters.filter((other) => other !== seat)
    this.host.post(MessageType.earlyAssassinationProposal, '队友发起刺杀提议', { seats: others })
    for (const other of others) this.willReact(other, this.reactionTime)
  }

  voteAssassination(seat: number, agrees: boolean) {
    const proposal = this.earlyAssassination
    if (proposal?.agreed.has(seat) && agrees) return
    if (!proposal || !this.proposalVoters().includes(seat)) {
      throw new Refusal(500, '刺杀提议已结束')
    }
    if (!agrees) return this.dropProposal()
    proposal.agreed.add(seat)
    if (this.proposalVoters().length) return
    proposal.isPassed = true
    proposal.due = this.now + 6 * second
    this.host.post(MessageType.earlyAssassinationPassed, '坏人发起掀刀，即将进入刺杀梅林阶段')
  }

  private dropProposal() {
    this.earlyAssassination = undefined
    this.host.post(MessageType.earlyAssassinationFailed, '刺杀提议失效', { seats: this.plotters })
  }

  private proposalVoters() {
    const proposal = this.earlyAssassination
    if (!proposal || proposal.isPassed) return []
    return this.plotters.filter((seat) => !proposal.agreed.has(seat))
  }

  private get rule() {
    return this.rules.phases[this.phase]
  }

  private make(seat: number, move: Move, pay: (price: number) => void) {
    const rule = this.rules.moves[move.do]
    rule(this, seat, move as never, pay)
  }

  private enter(phase: number) {
    this.phase = phase
    this.since = this.now
    const rule = this.rules.phases[phase]
    rule.enter?.(this)
    this.endsAt = this.now + rule.seconds(this) * second
    for (const seat of this.seats) this.willReact(seat)
    if (phase > Phase.goddessResult) this.earlyAssassination = undefined
  }

  private endPhase() {
    this.enter(this.rule.leave(this))
  }

  private endWhenAllActed() {
    const { waitsFor } = this.rule
    if (waitsFor && !waitsFor(this).length) {
      this.endsAt = Math.min(this.endsAt, Math.max(this.now, this.since + this.rules.shortestPhase))
    }
  }

  private get reactionTime() {
    return 1 + 2 * this.host.random()
  }

  protected willReact(
    seat: number,
    seconds = this.rule.robotsAfter?.(this, seat) ?? this.reactionTime,
  ) {
    this.reactsAt.set(seat, this.now + seconds * second)
  }

  private nextEvent(): { at: number; run: () => void } {
    const events = []
    const { earlyAssassination } = this
    if (earlyAssassination) {
      // If the evil players have accepted the proposal, wait until all phones show this phase.
      const at = earlyAssassination.isPassed
        ? Math.max(earlyAssassination.due, this.since + this.rules.shortestPhase)
        : earlyAssassination.due
      // Add the end of the proposal before the end of the phase: if both are due, the first one
      // runs. Otherwise the next speech would begin, and delay the assassination.
      events.push({ at, run: () => this.endEarlyAssassination(earlyAssassination) })
    }
    events.push({ at: this.endsAt, run: () => this.endPhase() })
    const awaited = [
      ...(this.rule.waitsFor?.(this) ?? []),
      ...(this.rule.mayMove?.(this) ?? []),
      ...this.proposalVoters(),
    ]
    for (const seat of awaited.filter((seat) => this.host.isAuto(seat))) {
      events.push({ at: this.reactsAt.get(seat)!, run: () => this.playFor(seat) })
    }
    return events.reduce((first, event) => (event.at < first.at ? event : first))
  }

  private endEarlyAssassination({ isPassed }: EarlyAssassination) {
    if (isPassed) this.enter(Phase.beforeAssassination)
    else this.dropProposal()
  }

  private playFor(seat: number) {
    this.willReact(seat)
    const view = this.viewOf(seat)
    const decide = view.isAskedForAssassination
      ? robotAssassinationVote
      : this.rules.botMoves[this.phase]
    const move = decide(view, this.host.random)
    // Moves that robots make for players cost no diamonds.
    this.make(seat, move, () => {})
    this.endWhenAllActed()
  }

  /** Returns the number of failed missions in which a seat took part. */
  private failuresOf(seat: number) {
    return this.missions.filter(
      ({ isSuccess, proposals }) => isSuccess === false && proposals.at(-1)!.team.includes(seat),
    ).length
  }

  protected viewOf(seat: number): BotView {
    return {
      seat,
      role: this.roleOf(seat),
      isEvil: this.isEvil(seat),
      seenRoles: new Map(this.seats.map((other) => [other, this.seenBy(seat, other)])),
      failures: new Map(this.seats.map((other) => [other, this.failuresOf(other)])),
      isAskedForAssassination: this.proposalVoters().includes(seat),
      isGoodNearlyThere: this.countMissions(true) >= missionsToWin - 1,
      isForced: this.isForced,
      team: this.team,
      teamSize: this.mission.teamSize,
      goddesses: this.goddesses,
      offers: this.freeOffers,
      attempt: this.attempts.get(seat),
    }
  }
}
