/*
 * Runs a game as a chain of timed phases: `enter` starts a phase and sets its length, and
 * `endPhase` does the work due at its end and picks the next one. Players' moves come in through
 * `play`, `act` and `shoot`, which refuse whatever doesn't fit the phase. The rules and the state
 * of the players are kept in `town`, the votes in `ballot` and the choices of the night in
 * `AutoNight`, while this class decides when each of them is used. Rounds count nights and days
 * together: odd numbers are nights, even numbers are days.
 */
import {
  AutoStorytellerPhase as Phase,
  type Sent,
  type StorytellerStatusData,
} from '../../../src/records'
import { Refusal } from '../../world'
import { seatsAfter } from '../circle'
import type { GameHost, GameView, Viewer } from '../kind'
import type { Place } from '../lobby'
import { flag } from '../zroom'
import { AutoPlayers } from './autoBot'
import { AutoNight } from './autoNight'
import { quotas, isBoard, isForDrunk, randomBoard } from './cast'
import { Role, roleName, RoleType, seatName } from './roles'
import { StoryGame } from './storyGame'

/**
 * Moves that `play` accepts. `seat` is the nominee in both 'nominate' and 'vote'; the acting
 * player is passed separately. A `drunkShown` of -1 asks for a random role.
 */
export type AutoMove =
  | { readonly do: 'board'; readonly board: readonly number[]; readonly drunkShown: number }
  | { readonly do: 'speechOver' }
  | { readonly do: 'nominate'; readonly seat: number }
  | { readonly do: 'vote'; readonly agrees: boolean; readonly seat?: number }

/** Length of the phases without speeches, in seconds. Some end earlier when everybody has acted. */
const times: Readonly<Record<number, number>> = {
  [Phase.roleBoard]: 180,
  [Phase.roleDeal]: 12,
  [Phase.firstPoison]: 25,
  [Phase.firstInformation]: 30,
  [Phase.firstMagicBook]: 15,
  [Phase.dawn]: 12,
  [Phase.freeTalk]: 120,
  [Phase.lastTalk]: 45,
  [Phase.vote]: 18,
  [Phase.onTheBlock]: 8,
  [Phase.execution]: 8,
  [Phase.nightActions]: 30,
  [Phase.nightInformation]: 30,
}
/** Time to read the result of a night action, in seconds. No night phase is shorter. */
const readingTime = 8
/**
 * Length of the role choice if the room's host is a bot, in seconds, instead of the 180 in
 * `times`.
 */
const robotsBoardTime = 7
/** Time that an offline host has to choose the roles, in seconds. */
const boardTimeAway = 40
/**
 * Seconds per speech. `short` is an upper limit, so a robot's 4 seconds stay 4, and `opening` is
 * added to the first speech of the day.
 */
const speech = { person: 30, robot: 4, short: 5, opening: 10 }
const defence = { person: 25, robot: 13 }
/** Share of the free discussion that passes before players can nominate. */
const beforeNominations = 0.2

/**
 * Phases that can end early once nobody is awaited. `endNightWhenDone` does nothing in other
 * phases.
 */
const nightPhases: readonly number[] = [
  Phase.firstPoison,
  Phase.firstInformation,
  Phase.firstMagicBook,
  Phase.nightActions,
  Phase.nightInformation,
]

/**
 * Turns a seat into a text, and undefined into ''. It compares with undefined because seat 0 must
 * become '0'. The conditional type keeps the two cases apart for the compiler.
 */
const text = <Seat extends number | undefined>(seat: Seat) =>
  (seat === undefined ? '' : `${seat}`) as Seat extends number ? `${Seat}` : ''

interface Nomination {
  readonly by: number
  readonly seat: number
}

/** A game without a storyteller: the server wakes roles, calls up speakers and counts votes. */
export class AutoGame extends StoryGame {
  /** Nominations of the current day, the newest last. */
  nominations: Nomination[] = []
  /**
   * Queue of seats whose turn is still to come; the first one is speaking now. It must be empty in
   * phases without speeches, or `statusData` would report a speaker.
   */
  private speakers: readonly number[] = []
  /**
   * Start and end of the current speech in milliseconds; `statusData` sends them in whole seconds.
   */
  private speechFrom = 0
  private speechUntil = 0
  /** Nominees of the current day who got at least one valid vote. */
  private votedNominees: number[] = []
  /**
   * Initialized right after `super()` returns, so `enter` can use the robots from the
   * constructor's first phase on.
   */
  private readonly robots = new AutoPlayers(this)
  readonly night = new AutoNight(this, (...learnt) => this.robots.learn(...learnt))

  constructor(host: GameHost, now: number, place: Place) {
    super(host, now, place)
    this.enter(Phase.roleBoard, place.room.host?.isBot ? robotsBoardTime : times[Phase.roleBoard])
    // If the host is away, don't wait for the full 180 seconds: from second 40 on,
    // `endBoardOfAbsent` looks again every second.
    this.inPhase(boardTimeAway, () => this.endBoardOfAbsent())
  }

  /**
   * Undefined until the first nomination of the day. The phases of defence and voting are reached
   * only through `nominate`, so `endPhase` can rely on it there.
   */
  get nomination() {
    return this.nominations.at(-1)
  }

  get speaker() {
    return this.speakers[0]
  }

  /** Seconds until players can nominate. Phones count whole seconds, so the server does, too. */
  get secondsToOpen() {
    if (this.phase === Phase.lastTalk) return 0
    // Infinity is truthy, so `nominate` refuses in all other phases with the same test.
    if (this.phase !== Phase.freeTalk) return Infinity
    // Both times are rounded down before subtracting. Nominations open after 0.2 * 120 = 24
    // seconds: a start at 10.9 and a request at 34.1 give 34 - 10 = 24, which is enough.
    const passed = Math.floor(this.now / 1000) - Math.floor(this.startedAt / 1000)
    return Math.max(0, beforeNominations * times[Phase.freeTalk] - passed)
  }

  play(seat: number, move: AutoMove) {
    switch (move.do) {
      case 'board':
        return this.dealBoard(seat, move.board, move.drunkShown)
      case 'speechOver':
        if (seat !== this.speaker) throw new Refusal(500, '现在不是你的发言时间')
        // In the round of speeches this calls up the next speaker at once; the speeches of
        // nominator and nominee end through `endEarly`.
        return this.phase === Phase.speeches ? this.endPhase() : this.endEarly()
      case 'nominate':
        return this.nominate(seat, move.seat)
      case 'vote':
        // A late vote that names the previous nominee must not count for the current one. Votes
        // that name no nominee go to the latest.
        if (move.seat !== undefined && move.seat !== this.ballot.last?.beVoteSeqId) {
          throw new Refusal(500, '该投票已结束')
        }
        return this.vote(seat, move.agrees)
    }
  }

  /** Carries out a role's night action, and returns its result. */
  act(seat: number, name: string, targets: readonly number[]) {
    return this.night.act(seat, name, targets)
  }

  /** Call after a night action: the phase lasts long enough for the player to read the result. */
  waitForReading() {
    // Only ever extends the phase: with 3 seconds left it gets 8, with 20 left it stays as it is.
    if (this.endsAt! < this.now + readingTime * 1000) this.endsIn(readingTime)
    this.endNightWhenDone()
  }

  /**
   * Carries out a killer's shot during free or last talk, and returns the public outcome as text.
   * A missing target is refused too, since undefined isn't among the living.
   */
  shoot(seat: number, target: number) {
    const { town } = this
    const isTime = this.phase === Phase.freeTalk || this.phase === Phase.lastTalk
    if (!isTime || !town.canShoot(seat)) throw new Refusal(500, '现在无法刺杀')
    if (target === seat || !town.living.includes(target)) throw new Refusal(500, '请选择存活的玩家')
    const isHit = town.shoot(seat, target)
    const end = isHit ? `${seatName(target)}玩家死亡` : '无事发生'
    this.log(`${seatName(seat)}玩家刺杀${seatName(target)}玩家，${end}`)
    // Has to follow `town.shoot`, because a hit can make another player the demon.
    this.informNewDemon()
    const winner = town.winner()
    if (winner) this.whenSeen(() => this.finish(winner))
    return end
  }

  override skipPhase() {
    // Without this, only the current speech would be skipped: `endPhase` goes on to free talk only
    // when no speakers are left.
    this.speakers = []
    super.skipPhase()
  }

  endPhase() {
    const { town, phase, ballot, round } = this
    switch (phase) {
      case Phase.roleBoard:
        return this.dealRoles(randomBoard(town.seats.length, this.host.random))
      case Phase.roleDeal:
        // Set before the first night phase begins, because `picksTonight` lets demon and monk skip
        // round 1.
        town.round = 1
        return this.enter(Phase.firstPoison)
      case Phase.firstPoison:
        // The poison must work before the next phase, in which players get their information.
        this.night.carryOut()
        this.informNewDemon()
        return this.enter(Phase.firstInformation)
      case Phase.firstInformation:
        return this.enter(Phase.firstMagicBook)
      case Phase.nightActions:
        // Applies poison, protection and attack before `nightInformation`, so that a player who
        // died tonight can act there as crow keeper. The game may already be won by these deaths.
        this.night.carryOut()
        this.informNewDemon()
        return this.enterUnlessWon(Phase.nightInformation)
      case Phase.firstMagicBook:
      case Phase.nightInformation:
        return this.beginDay()
      case Phase.dawn:
        return this.beginSpeeches()
      case Phase.speeches:
        // Drops the speaker who has finished: [4, 5, 1] becomes [5, 1], and 5 speaks next. The
        // phase stays the same until the queue is empty.
        this.speakers = this.speakers.slice(1)
        return this.speakers.length ? this.nextSpeech(speech) : this.enter(Phase.freeTalk)
      case Phase.nominatorSpeaks:
        return this.defend(Phase.nomineeSpeaks, this.nomination!.seat)
      case Phase.nomineeSpeaks:
        this.speakers = []
        // Opened before the phase starts, since votes are added to the latest entry of the ballot.
        ballot.open(round, this.nomination!.seat)
        return this.enter(Phase.vote)
      case Phase.vote: {
        this.postVote()
        // Without a valid vote the nominee doesn't get on the block, and last talk follows
        // directly.
        const hasVotes = town.validVotes(ballot.last!.list.voteTrue).length > 0
        return this.enter(hasVotes ? Phase.onTheBlock : Phase.lastTalk)
      }
      case Phase.onTheBlock:
        this.votedNominees.push(this.nomination!.seat)
        return this.enter(Phase.lastTalk)
      case Phase.freeTalk:
      case Phase.lastTalk:
        // Free talk gets here only if it runs out without a nomination. After a vote, last talk
        // takes its place, and new nominations are possible there at once.
        return this.execute()
      case Phase.execution:
        return this.beginNight()
    }
  }

  hear() {
    // Messages have no effect in a game without a storyteller.
  }

  override stateFor(viewer: Viewer): GameView {
    const view = super.stateFor(viewer)
    // Seats in `statusData` are sent as texts.
    const statusData = this.statusData() as StorytellerStatusData
    return { ...view, game: { ...view.game, statusData } }
  }

  protected partnersOf() {
    return []
  }

  /**
   * Nominations are shown to everybody, but `canKill` only on the viewer's own seat: on other
   * seats it would give away who can shoot.
   */
  protected override seatFor(viewer: Viewer, seat: number) {
    const { town, nominations } = this
    return {
      ...super.seatFor(viewer, seat),
      isNominated: flag(nominations.some((nomination) => nomination.seat === seat)),
      initiateNomination: flag(nominations.some(({ by }) => by === seat)),
      canKill: flag(viewer.seat === seat && town.canShoot(seat)),
    }
  }

  /**
   * `times` has no entry for phases with speeches; `nextSpeech` sets their end right after this
   * call.
   */
  protected override enter(phase: number, seconds = times[phase]) {
    super.enter(phase, seconds)
    this.robots.enter()
    // Wait a little even if nobody has this phase's role: an immediate end would reveal that.
    if (nightPhases.includes(phase)) {
      // Waits 1 to 5 seconds. If nobody is awaited, 8 seconds of reading time follow, so an idle
      // phase takes about 9 to 13 seconds.
      this.inPhase(1 + 4 * this.host.random(), () => this.endNightWhenDone())
    }
  }

  private statusData(): Sent<StorytellerStatusData> {
    const { phase, town, nomination, speaker } = this
    // Relies on the numeric order of the phases: those of the day must lie between `dawn` and
    // `execution`.
    const isDay = phase >= Phase.dawn && phase <= Phase.execution
    const isSpeech = speaker !== undefined
    const executed = phase === Phase.execution ? town.executed : undefined
    return {
      currentSpeakerSeqId: text(speaker),
      currentSpeakerStartTime: isSpeech ? Math.floor(this.speechFrom / 1000) : '',
      currentSpeakerEndTime: isSpeech ? Math.floor(this.speechUntil / 1000) : '',
      roundLastNominationData: nomination
        ? { launchSeqId: text(nomination.by), passiveSeqId: text(nomination.seat) }
        : [],
      roundPkData: this.votedNominees.map(text),
      roundExecutionStr: phase === Phase.execution ? this.executionText() : '',
      roundExecutionSeqId: text(executed),
      roundNightDieSeqId: isDay ? text(town.dead[0]) : '',
    }
  }

  private executionText() {
    const { executed } = this.town
    return executed === undefined ? '今天没有人被处决' : `${seatName(executed)}玩家被处决`
  }

  /**
   * Ends the role choice if the host has no seat or is played automatically; otherwise checks
   * again in a second, in case the host leaves later.
   */
  private endBoardOfAbsent() {
    const { room, table } = this.place
    const seat = room.host && table.seatOf(room.host)
    if (seat === undefined || this.host.isAuto(seat)) this.endPhase()
    else this.inPhase(1, () => this.endBoardOfAbsent())
  }

  private dealBoard(seat: number, board: readonly number[], drunkShown: number) {
    const { town, phase, place } = this
    if (place.table.seats[seat]?.player !== place.room.host || phase !== Phase.roleBoard) {
      throw new Refusal(500, '现在不能配置角色')
    }
    // Without the drunk on the board `drunkShown` has no meaning, so it is ignored instead of
    // refused.
    const isDrawn = !board.includes(Role.drunk) || drunkShown === -1
    if (!isBoard(board, town.seats.length) || !(isDrawn || isForDrunk(board, drunkShown))) {
      throw new Refusal(500, '角色配置不正确')
    }
    this.dealRoles(board, isDrawn ? undefined : drunkShown)
  }

  private dealRoles(board: readonly number[], drunkShown?: number) {
    const { town } = this
    town.deal(board, drunkShown)
    // A baron turns two townsfolk into outsiders: 7 players have 5, 0, 1 and 1 roles of the four
    // types, but 3, 2, 1 and 1 with a baron.
    const count = quotas(town.seats.length, board.includes(Role.baron))
    const types = [
      `${count[RoleType.townsfolk]}村民`,
      `${count[RoleType.outsider]}外来者`,
      `${count[RoleType.minion]}爪牙`,
      `${count[RoleType.demon]}恶魔`,
    ]
    this.log(`${town.seats.length}人局：${types.join('、')}`)
    for (const seat of town.seats) {
      const mates = town.evil.filter((mate) => mate !== seat).map(seatName)
      const team = town.isEvil(seat) ? `，你的队友是${mates.join('、')}` : ''
      // Tells the `shown` role, so the drunk doesn't learn the truth. Only this seat gets the
      // line.
      this.log(`你的身份是${roleName(town.person(seat).shown)}${team}`, [seat])
    }
    this.enter(Phase.roleDeal)
  }

  private endNightWhenDone() {
    if (!nightPhases.includes(this.phase)) return
    if (!this.town.seats.some((seat) => this.night.isAwaited(seat)))
      this.inPhase(readingTime, () => this.endPhase())
  }

  private informNewDemon() {
    const { town } = this
    if (town.newDemon === undefined) return
    this.log('恶魔已死，你成为新的小恶魔', [town.newDemon])
    // Cleared so that the next call doesn't announce the same demon again.
    town.newDemon = undefined
  }

  private beginNight() {
    // Comes first, while the state still describes the day that has just ended.
    if (this.endIfWon(true)) return
    this.town.round += 1
    this.town.nightfall()
    // Lets everybody nominate and be nominated again the next day. Until here the lists are still
    // sent, also during the execution.
    this.nominations = []
    this.votedNominees = []
    this.enter(Phase.nightActions)
  }

  private beginDay() {
    const { town } = this
    // Makes the round even: after night 1 it is 2, which the log shows as day 2 / 2 = 1.
    town.round += 1
    town.dawn()
    const names = town.dead.map((seat) => `${seatName(seat)}玩家死亡`)
    this.log(`第${this.round / 2}天，昨晚${names.join('、') || '是平安夜'}`)
    this.enter(Phase.dawn)
  }

  private beginSpeeches() {
    const { town, host } = this
    const first = town.dead[0] ?? town.seats[Math.floor(host.random() * town.seats.length)]
    this.speakers = seatsAfter(town.living, first)
    this.log(`发言顺序：${this.speakers.map(seatName).join('、')}`)
    this.enter(Phase.speeches)
    this.nextSpeech(speech, speech.opening)
  }

  /** Begins the speech of the first of the `speakers`, and sets its end. */
  private nextSpeech(time: { readonly person: number; readonly robot: number }, extra = 0) {
    const length = this.host.isAuto(this.speaker) ? time.robot : time.person
    const isShort = this.host.hasShortSpeeches()
    // The limit applies before `extra` is added: a person opening the day has 30 + 10 = 40
    // seconds, or 5 + 10 = 15 with short speeches.
    const seconds = (isShort ? Math.min(length, speech.short) : length) + extra
    this.speechFrom = this.now
    this.speechUntil = this.now + seconds * 1000
    this.endsIn(seconds)
    this.robots.takeTurn(this.speaker)
  }

  private nominate(by: number, seat: number) {
    const { town, nominations } = this
    if (this.secondsToOpen) throw new Refusal(500, '不是提名阶段')
    if (town.person(by).isDead) throw new Refusal(500, '您已经死亡无法发起提名')
    if (nominations.some((nomination) => nomination.by === by)) {
      throw new Refusal(500, '每人白天只能提名一次')
    }
    const isTaken = nominations.some((nomination) => nomination.seat === seat)
    if (isTaken || seat === by || !town.living.includes(seat)) {
      throw new Refusal(500, '不能提名该玩家')
    }
    nominations.push({ by, seat })
    this.log(`${seatName(by)}玩家提名${seatName(seat)}玩家`)
    // If `town.nominate` returns true, the day goes straight to the execution phase, without
    // defence or vote, and earlier votes of the day are not counted.
    if (town.nominate(by, seat)) this.enter(Phase.execution)
    else this.defend(Phase.nominatorSpeaks, by)
  }

  private defend(phase: number, seat: number) {
    // Set before `enter`, so that the robots and the state sent to players find the right speaker
    // in the new phase.
    this.speakers = [seat]
    this.enter(phase)
    this.nextSpeech(defence)
  }

  private execute() {
    const { town, ballot, round } = this
    const condemned = ballot.condemned(round, (voters) => town.validVotes(voters))
    // On a tie or without valid votes nobody is executed. The text for the log reads
    // `town.executed`, so it must be made after this.
    if (condemned !== undefined) town.execute(condemned)
    this.informNewDemon()
    this.log(this.executionText())
    this.enter(Phase.execution)
  }

  /**
   * Returns whether the game is over; callers must then not enter another phase.
   */
  private endIfWon(isEndOfDay = false) {
    const winner = this.town.winner(isEndOfDay)
    if (winner) this.finish(winner)
    return !!winner
  }

  private enterUnlessWon(phase: number) {
    if (!this.endIfWon()) this.enter(phase)
  }
}
