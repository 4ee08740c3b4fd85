import {
  hostSeat,
  MessageType,
  type StorytellerCourse,
  StorytellerPhase as Phase,
  type TakenSeat,
  type UserGame,
} from '../../../src/records'
import { Refusal } from '../../world'
import type { GameHost, GameView, Move, RoomGame, Viewer } from '../kind'
import type { Place } from '../lobby'
import { flag } from '../zroom'
import { Ballot } from './ballot'
import { magicBook } from './information'
import { canSpeak, postPublic } from './roomNotes'
import { Role, roleName, RoleType, seatName, typeOf } from './roles'
import { Town, Winner } from './rules'
import { Schedule } from './schedule'
import { type Address, Talks } from './talks'

/** Seconds until every phone shows a new phase; minimum length of a vote or defence, in seconds. */
const timeToSee = 3
const timeToAct = 8

const titleOf = (round: number) => {
  if (!round) return '开局'
  return round % 2 ? `第${(round + 1) / 2}夜` : `第${round / 2}天`
}

/** Base class of the games with a human and with an automatic storyteller. */
export abstract class StoryGame implements RoomGame {
  phase: number = Phase.roleBoard
  readonly town: Town
  readonly ballot = new Ballot()
  readonly talks: Talks
  result?: number
  protected readonly schedule: Schedule
  /** Start and end of the phase, in ms. `endsAt` is undefined for phases without a time limit. */
  protected startedAt = 0
  protected endsAt?: number
  /** Number of phases so far: `inPhase` uses it to drop tasks from earlier phases. */
  private phaseCount = 0
  private readonly course: { readonly round: number; readonly text: string }[] = []

  constructor(
    readonly host: GameHost,
    now: number,
    readonly place: Place,
  ) {
    this.town = new Town(host.seats, host.random)
    this.schedule = new Schedule(now)
    this.talks = new Talks(
      place,
      { camp: () => this.town.evil, partners: (seat) => this.partnersOf(seat) },
      (from, to, text) => this.hear(from, to, text),
    )
  }

  get isOver() {
    return this.phase === Phase.over
  }

  get now() {
    return this.schedule.now
  }

  get round() {
    return this.town.round
  }

  get isNight() {
    return this.round % 2 === 1
  }

  step(now: number) {
    this.schedule.runUntil(now)
  }

  skipPhase() {
    if (!this.isOver) this.endPhase()
  }

  abstract play(seat: number, move: Move): void

  /** Ends the phase, as when its time is up. */
  abstract endPhase(): void

  /** Called for each message; `to` is a seat or the evil camp, undefined = everybody. */
  abstract hear(from: number, to: Address | undefined, text: string): void

  /** Returns the seats to which a player may write privately, besides the evil camp's chat. */
  protected abstract partnersOf(seat: number): readonly number[]

  /** Returns the role that a viewer sees on a seat; 0 = hidden. */
  protected seenBy({ seat: own, knowsRoles }: Viewer, seat: number) {
    const { town } = this
    const isMate = own !== undefined && town.isEvil(own) && town.isEvil(seat)
    return own === seat || isMate || knowsRoles || this.isOver ? town.person(seat).shown : 0
  }

  /** Whether the viewer may see the real roles: normally only after the game. */
  protected knowsTruth({ knowsRoles }: Viewer) {
    return knowsRoles || this.isOver
  }

  /**
   * Whether the viewer may see that the player on `seat` is dead. After a death at night, the
   * victim sees it at once, most others only at dawn.
   */
  private isDeathKnown(viewer: Viewer, seat: number) {
    const isTonight = this.isNight && this.town.person(seat).deathRound === this.round
    return !isTonight || viewer.seat === seat || this.knowsTruth(viewer)
  }

  stateFor(viewer: Viewer): GameView {
    const { startedAt, endsAt, schedule } = this
    const overTime = Math.floor((endsAt ?? schedule.now) / 1000)
    return {
      game: { round: this.round, statusStartTime: Math.floor(startedAt / 1000), overTime },
      ofSeat: (seat) => this.seatFor(viewer, seat),
    }
  }

  protected seatFor(viewer: Viewer, seat: number): Partial<UserGame> {
    const person = this.town.people.get(seat)
    if (!person) return { isDie: 0, canVote: 0 }
    const isDead = person.isDead && this.isDeathKnown(viewer, seat)
    const showRole = this.seenBy(viewer, seat)
    return {
      selfRole: showRole && this.knowsTruth(viewer) ? person.role : showRole,
      showRole,
      isDie: flag(isDead),
      userDieRound: isDead ? person.deathRound : 0,
      canVote: flag(person.canVote),
      canSpeak: flag(canSpeak(this.place, seat)),
    }
  }

  resultFor({ seat }: Viewer, players: readonly TakenSeat[]) {
    const { town } = this
    const side = (isEvil: boolean) => {
      const user = players.filter(
        ({ userGame }) =>
          town.people.has(userGame!.seqId) && town.isEvil(userGame!.seqId) === isEvil,
      )
      return { userNum: user.length, user }
    }
    return {
      gameResult: this.result!,
      bolSelfBad: flag(seat !== undefined && town.isEvil(seat)),
      addExperience: (seat !== undefined && this.scoreOf(seat)?.experience) || 0,
      niceUser: side(false),
      badUser: side(true),
      ...this.bestPlayers(),
    }
  }

  replay(): StorytellerCourse {
    const { town, course } = this
    const countOf = (type: number) => town.board.filter((role) => typeOf(role) === type).length
    const rounds = [...new Set(course.map(({ round }) => round))]
    return {
      roleSetting: {
        villagerNums: countOf(RoleType.townsfolk),
        outSidersNums: countOf(RoleType.outsider),
        clawNums: countOf(RoleType.minion),
        devilNums: countOf(RoleType.demon),
      },
      gameStreamList: rounds.map((round) => {
        const roundTitle = titleOf(round)
        const lines = course.filter((entry) => entry.round === round)
        // Remove the round's title from log entries: the replay shows it above them.
        const texts = lines.map(({ text }) => text.replace(`${roundTitle}，`, ''))
        return { roundTitle, actionRecord: texts.filter((text) => text !== roundTitle) }
      }),
    }
  }

  /** Returns a player's score; undefined for the storyteller, and if nobody won the game. */
  scoreOf(seat: number) {
    if (!this.town.people.has(seat) || this.result === Winner.nobody) return undefined
    return {
      isWin: this.town.isEvil(seat) === (this.result === Winner.evil),
      experience: 2 * this.host.seats.length,
    }
  }

  finish(result: number) {
    this.result = result
    this.log(['', '坏人阵营胜利', '好人阵营胜利', '对局非正常结束'][result])
    this.enter(Phase.over)
  }

  log(text: string, seats?: readonly number[]) {
    const { round, town } = this
    const people = seats?.filter((seat) => town.people.has(seat)) ?? []
    const names = people.map((seat) => `${seatName(seat)}${roleName(town.person(seat).role)}`)
    // Add log entries for single players to the replay, too, except in round 0: there, these
    // entries only tell players their roles.
    if (!seats) this.course.push({ round, text })
    else if (round)
      this.course.push({ round, text: `${names.join('、')}：${text.replace(/^你/, '')}` })
    this.host.post(MessageType.log, text, { seats })
  }

  /** Posts a chat message to everybody in the room. */
  speak(seat: number, content: string) {
    postPublic(this.place, this.place.table.seats[seat]!.player, content)
    this.hear(seat, undefined, content)
  }

  isBot(seat: number) {
    return !!this.place.table.seats[seat]?.player.isBot
  }

  /** Calls `run` after some seconds, unless the game is over by then. */
  later(seconds: number, run: () => void) {
    this.schedule.after(seconds, () => {
      if (!this.isOver) run()
    })
  }

  /** Calls `run` after some seconds, unless the phase has ended by then. */
  inPhase(seconds: number, run: () => void) {
    const { phaseCount } = this
    this.schedule.after(seconds, () => {
      if (this.phaseCount === phaseCount) run()
    })
  }

  protected enter(phase: number, seconds?: number) {
    this.phase = phase
    this.phaseCount += 1
    this.startedAt = this.schedule.now
    this.endsIn(seconds)
  }

  /** Sets a new end for the current phase; without `seconds`, the phase has no time limit. */
  protected endsIn(seconds?: number) {
    const endsAt = seconds === undefined ? undefined : this.schedule.now + seconds * 1000
    this.endsAt = endsAt
    if (seconds === undefined) return
    this.inPhase(seconds, () => {
      if (this.endsAt === endsAt) this.endPhase()
    })
  }

  /** Calls `run` once the phase has lasted `seconds`: by default until every phone has shown it. */
  protected whenSeen(run: () => void, seconds = timeToSee) {
    this.inPhase(Math.max(0, seconds - (this.now - this.startedAt) / 1000), run)
  }

  /** Call when everybody has acted: ends the phase, but not before its minimum length. */
  protected endEarly() {
    this.whenSeen(() => this.endPhase(), timeToAct)
  }

  /** Players who may still vote on the current nominee. */
  protected get voters() {
    const { town, ballot } = this
    return town.seats.filter((seat) => town.person(seat).canVote && !ballot.hasVoted(seat))
  }

  protected vote(seat: number, agrees: boolean) {
    if (this.phase !== Phase.vote) throw new Refusal(500, '现在不是投票阶段')
    if (!this.voters.includes(seat)) throw new Refusal(500, '你没有投票权或已投票')
    this.ballot.add(seat, agrees)
    const person = this.town.person(seat)
    // Dead players can agree only once.
    if (person.isDead && agrees) person.canVote = false
    if (!this.voters.length) this.endEarly()
  }

  protected postVote() {
    const { beVoteSeqId, list } = this.ballot.last!
    const voters = [...list.voteTrue].sort((a, b) => a - b).map(seatName)
    const text = `${seatName(beVoteSeqId)}玩家被投票：${voters.join('、') || '无人'}同意`
    this.course.push({ round: this.round, text })
    this.host.post(MessageType.voteResult, `${seatName(beVoteSeqId)}玩家的投票`, {
      details: { voteList: structuredClone(list) },
    })
  }

  /** Returns the spy's notes on all seats as one text. The storyteller may read them, too. */
  spyContent(seat: number) {
    const { people, seats } = this.town
    const { role, isDead = true } = people.get(seat) ?? {}
    if (seat !== hostSeat && (role !== Role.spy || isDead)) {
      throw new Refusal(500, '只有间谍可以查看')
    }
    return seats.map((other) => `${seatName(other)}${magicBook(this.town, other, seat)}`).join('，')
  }

  /**
   * Returns the best player of each camp: the good player who voted for evil nominees most often,
   * and the evil player who lived longest.
   */
  private bestPlayers() {
    const { town, ballot } = this
    const votes = ballot.rounds.flatMap(({ voteData }) => voteData)
    const hits = (seat: number) =>
      votes.filter(
        ({ beVoteSeqId, list }) => town.isEvil(beVoteSeqId) && list.voteTrue.includes(seat),
      ).length
    const lived = (seat: number) => {
      const { isDead, deathRound } = town.person(seat)
      return isDead ? deathRound : Infinity
    }
    const best = (seats: readonly number[], score: (seat: number) => number) =>
      seats.reduce((first, seat) => (score(seat) > score(first) ? seat : first), seats[0])
    return {
      niceMvpSeqId: best(
        town.seats.filter((seat) => !town.isEvil(seat)),
        hits,
      ),
      badMvpSeqId: best(town.evil, lived),
    }
  }
}
