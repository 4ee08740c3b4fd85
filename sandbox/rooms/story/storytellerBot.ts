/*
 * Plays the storyteller's part in timed steps while the storyteller is absent. watch() switches
 * the robot on and off, enter() starts the work for a new phase, and hear() turns chat messages
 * into night choices, nominations and shots. A night runs from questions through answers to
 * information and then dawn; a day alternates between waiting and votes until endDay(). The robot
 * changes phases through the game's lead() and endPhase(), and its delays go through soon(), so
 * that stale steps lapse.
 */
import { hostSeat, StorytellerPhase as Phase } from '../../../src/records'
import { picksTonight } from './choices'
import { divination, findsDemon, informationFor, readRole } from './information'
import { Role, seatName, seatsIn } from './roles'
import type { Address } from './talks'
import type { StorytellerGame } from './storytellerGame'

const prompts: Readonly<Record<number, string>> = {
  [Role.demon]: '今夜请选择杀死一名玩家',
  [Role.poisoner]: '请选择一名玩家投毒',
  [Role.butler]: '请选择今天你跟随的玩家',
  [Role.diviner]: '请选择两名玩家查验身份',
  [Role.monk]: '请选择今夜你守护的玩家',
  [Role.crowKeeper]: '今夜你已死亡，选择一名玩家查验身份',
}

const answerTime = 40
const dayTime = 90
const votesPerDay = 3
/** Time for which a storyteller may be offline before a robot takes over, in ms of real time. */
const storytellerAwayTimeout = 60_000

/** Leads a game by the rules while no human storyteller is online. */
export class RobotStoryteller {
  private isLeading = false
  private readonly answers = new Map<number, readonly number[]>()
  /** Players nominated today, each with the player who made the first nomination. */
  private readonly nominators = new Map<number, number>()
  private awaited: readonly number[] = []
  /** Called when all players have replied, or when time is up. */
  private next?: () => void
  private day = 0
  private dayEndsAt = 0

  constructor(private readonly game: StorytellerGame) {}

  /** Takes over from a storyteller who is offline, and stops when the storyteller is back. */
  watch() {
    const { room, table } = this.game.place
    const { player, seenAt = 0 } = table.seats[hostSeat] ?? {}
    const isNeeded =
      !player || player.isBot || room.presence.absence(player, seenAt) > storytellerAwayTimeout
    // Acts on a change alone; enter() then picks up the current phase from its beginning, or
    // returns at once when the robot has stopped.
    if (isNeeded === this.isLeading) return
    this.isLeading = isNeeded
    this.enter()
  }

  enter() {
    const { phase, round } = this.game
    if (!this.isLeading) return
    if (phase === Phase.roleBoard) this.soon(5, () => this.game.endPhase())
    if (phase === Phase.night) this.soon(1, () => this.askAll())
    if (phase !== Phase.discussion) return
    // The round stays the same during a vote, so coming back from one continues the day instead of
    // resetting its nominations and time limit.
    if (this.day !== round) this.beginDay()
    else if (!this.endIfWon()) this.soon(8, () => this.leadDay())
  }

  hear(from: number, to: Address | undefined, text: string) {
    const { game } = this
    const { phase, town } = game
    if (!this.isLeading || from === hostSeat || !town.people.has(from)) return
    const seats = seatsIn(text).filter((seat) => town.people.has(seat))
    if (phase === Phase.night && to === hostSeat) return this.takeAnswer(from, seats)
    const isDay = phase === Phase.discussion || phase === Phase.vote
    if (!isDay || town.person(from).isDead || !seats.length) return
    // Only the first seat named counts, and a second nomination of it is ignored. The map's
    // insertion order is the order in which leadDay() puts nominees to the vote.
    if (text.includes('提名') && !this.nominators.has(seats[0])) this.nominators.set(seats[0], from)
    const isShot = text.includes('刺杀') && to === undefined && phase === Phase.discussion
    if (isShot && town.canShoot(from)) this.shoot(from, seats[0])
  }

  private askAll() {
    this.answers.clear()
    const { town } = this.game
    this.ask(
      town.seats.filter((seat) => picksTonight(town, seat)),
      () => this.playNight(),
    )
  }

  /** Asks players for their choices. Calls `next` when all have replied, or when time is up. */
  private ask(seats: readonly number[], next: () => void) {
    this.awaited = seats
    this.next = next
    for (const seat of seats) this.tell(seat, prompts[this.game.town.person(seat).shown])
    this.soon(seats.length ? answerTime : 6, () => this.goOn(next))
  }

  private goOn(next: () => void) {
    // Both the time limit and the last answer lead here. Whichever comes first clears next, so the
    // other finds a different value and does nothing.
    if (this.next !== next) return
    this.next = undefined
    next()
  }

  private takeAnswer(seat: number, seats: readonly number[]) {
    const count = picksTonight(this.game.town, seat)
    if (!count || new Set(seats).size < count) return
    this.answers.set(seat, seats.slice(0, count))
    const { next } = this
    // A player can still replace an answer during these 4 seconds, since the choices are read when
    // next runs.
    if (next && this.awaited.every((asked) => this.answers.has(asked)))
      this.soon(4, () => this.goOn(next))
  }

  private playNight() {
    const { town } = this.game
    const each = (role: number, act: (seat: number, target: number) => void) => {
      for (const [seat, [target]] of this.answers)
        if (town.person(seat).shown === role) act(seat, target)
    }
    // Choices take effect by role, not in order of reply, so protection is set before the demon
    // attacks.
    each(Role.poisoner, (seat, target) => town.poison(seat, target))
    each(Role.monk, (seat, target) => town.protect(seat, target))
    each(Role.butler, (seat, target) => town.masters.set(seat, target))
    each(Role.demon, (seat, target) => town.attack(seat, target))
    // Looked up after the attack, which may have just killed this player. The second ask() keeps
    // the earlier answers, so informAll() sees both sets.
    const crowKeeper = town.seats.filter(
      (seat) => town.person(seat).shown === Role.crowKeeper && picksTonight(town, seat),
    )
    if (crowKeeper.length) this.ask(crowKeeper, () => this.informAll())
    else this.informAll()
  }

  private informAll() {
    const { game } = this
    const { town, round } = game
    for (const seat of town.seats) {
      const { shown, isDead } = town.person(seat)
      const targets = this.answers.get(seat)
      if (shown === Role.crowKeeper && isDead && targets)
        this.tell(seat, `${seatName(targets[0])}的身份是${readRole(town, seat, targets[0])}`)
      if (isDead) continue
      if (shown === Role.diviner && targets)
        this.tell(seat, divination(findsDemon(town, seat, targets)))
      if (shown === Role.spy) this.tell(seat, game.spyContent(seat))
      // Nights have odd rounds: the empath is due in 1, 3, 5, the mourner from 3 on, and the
      // remaining roles only in 1.
      const isDue = shown === Role.empath || (shown === Role.mourner ? round > 1 : round === 1)
      const text = isDue && informationFor(town, seat)
      if (text) this.tell(seat, text)
    }
    this.informNewDemon()
    this.soon(8, () => game.lead({ do: 'switch' }))
  }

  private informNewDemon() {
    const { town } = this.game
    // The seat is cleared afterwards so that the new demon is told once, whether the change came
    // at night, by a shot or by an execution.
    if (town.newDemon !== undefined) this.tell(town.newDemon, '恶魔已死，你成为新的小恶魔')
    town.newDemon = undefined
  }

  private beginDay() {
    const { game } = this
    this.day = game.round
    // Checks come at 32, 37, 42 seconds and so on, so a day without nominations ends at 92, the
    // first check past the 90-second limit.
    this.dayEndsAt = game.now + dayTime * 1000
    this.nominators.clear()
    if (!this.endIfWon()) this.soon(32, () => this.leadDay())
  }

  /**
   * Starts the next vote. Ends the day after three votes, after an execution, or when time is up
   * without a nominee.
   */
  private leadDay() {
    const { game } = this
    const { town, ballot, round } = game
    // A shot may have won the game while this step was waiting; endIfWon() has then already
    // scheduled the end.
    if (town.winner()) return
    const votes = ballot.ofRound(round)
    const nominee = [...this.nominators.keys()].find(
      (seat) => !town.person(seat).isDead && !votes.some(({ beVoteSeqId }) => beVoteSeqId === seat),
    )
    if (nominee === undefined || votes.length >= votesPerDay) {
      if (game.now >= this.dayEndsAt || votes.length >= votesPerDay) this.endDay()
      else this.soon(5, () => this.leadDay())
      return
    }
    const by = this.nominators.get(nominee)!
    // A truthy result means that the nomination itself got the nominator executed, so the day ends
    // without a vote.
    if (!town.nominate(by, nominee)) return game.lead({ do: 'launch', seat: nominee })
    game.log(`${seatName(by)}玩家提名圣女，被处决`)
    this.endDay()
  }

  private endDay() {
    const { game } = this
    const { town } = game
    const condemned = game.ballot.condemned(game.round, (voters) => town.validVotes(voters))
    if (town.executed === undefined) {
      if (condemned !== undefined) town.execute(condemned)
      game.log(condemned === undefined ? '今天没有人被处决' : `${seatName(condemned)}玩家被处决`)
    }
    this.informNewDemon()
    if (!this.endIfWon(true)) this.soon(5, () => game.lead({ do: 'switch' }))
  }

  private shoot(by: number, target: number) {
    const { game } = this
    const isHit = game.town.shoot(by, target)
    game.log(`${seatName(by)}玩家刺杀${seatName(target)}玩家，${isHit ? '恶魔死亡' : '无事发生'}`)
    this.informNewDemon()
    this.endIfWon()
  }

  private endIfWon(isEndOfDay = false) {
    const result = this.game.town.winner(isEndOfDay)
    if (result) this.soon(3, () => this.game.lead({ do: 'over', result }))
    return !!result
  }

  private tell(seat: number, text: string) {
    this.game.talks.say(hostSeat, seat, text)
  }

  private soon(seconds: number, run: () => void) {
    // inPhase() drops the step if the phase has ended, and the check at run time drops it if the
    // storyteller has come back.
    this.game.inPhase(seconds, () => {
      if (this.isLeading) run()
    })
  }
}
