/*
 * Plays the robot seats of a storyteller game. `enter` looks at the current phase and plans one
 * action for each robot after a random delay: a night message, a speech or a vote. `hear` takes in
 * what others say: public messages fill `suspects`, which later makes a yes vote more likely, and
 * private ones from the storyteller can get a delayed reply. Night messages and replies word a
 * robot's choice of players in the same way.
 */
import { hostSeat, StorytellerPhase as Phase } from '../../../src/records'
import { oneOf } from '../chance'
import { chooseTargets } from './choices'
import { Role, roleName, seatName, seatsIn } from './roles'
import { type Address, camp } from './talks'
import type { StorytellerGame } from './storytellerGame'

/**
 * Keyed by the role that the player was told. Any role for which `chooseTargets` returns seats
 * needs an entry, or the message would begin with "undefined".
 */
const verbs: Readonly<Record<number, string>> = {
  [Role.demon]: '杀死',
  [Role.poisoner]: '投毒',
  [Role.butler]: '追随',
  [Role.diviner]: '查验',
  [Role.monk]: '守护',
  [Role.crowKeeper]: '查验',
}

/**
 * `roleName` maps 10 to 14 to 洗衣妇, 图书管理员, 调查员, 厨师 and 共情者.
 */
const learnsFirst = [Role.demon, 10, 11, 12, 13, 14, Role.spy]
const learnsLater: readonly number[] = [Role.empath, Role.mourner, Role.spy]

/** Robots among a storyteller's players: they write to the storyteller, discuss and vote. */
export class RobotPlayers {
  /** Seats mentioned in today's discussion, each with the players who mentioned it. */
  private readonly suspects = new Map<number, Set<number>>()
  /**
   * Round in which speeches were last planned. Round 0 comes before the first night, so the
   * initial value blocks no discussion.
   */
  private spokeIn = 0

  constructor(private readonly game: StorytellerGame) {}

  enter() {
    const { phase, round } = this.game
    if (phase === Phase.night) this.plan(2, 6, (seat) => this.act(seat))
    if (phase === Phase.vote) this.plan(1, 8, (seat) => this.vote(seat))
    // Entering the discussion again in the same round must neither erase the suspects nor make the
    // robots speak twice.
    if (phase !== Phase.discussion || this.spokeIn === round) return
    this.spokeIn = round
    this.suspects.clear()
    this.plan(5, 28, (seat) => this.speak(seat))
  }

  hear(from: number, to: Address | undefined, text: string) {
    // "我怀疑3号" adds the speaker to the set for seat 2. Because it is a set, a player who repeats a
    // name still counts once.
    if (to === undefined) {
      for (const seat of seatsIn(text))
        this.suspects.set(seat, (this.suspects.get(seat) ?? new Set()).add(from))
      return
    }
    const { game } = this
    if (from !== hostSeat || to === camp || !game.isBot(to)) return
    // If the storyteller is a robot, only dead robots reply, and only when asked to choose a
    // player: living robots send their choice without being asked.
    if (game.isBot(from) && !(game.town.person(to).isDead && text.includes('选择'))) return
    game.later(this.between(2, 4), () => game.talks.say(to, from, this.reply(to, text)))
  }

  private reply(seat: number, text: string) {
    if (/身份|角色|是谁|什么牌/.test(text)) {
      return `我是${roleName(this.game.town.person(seat).shown)}`
    }
    // `choice` returns an empty string if there is nobody to choose, so `||` falls through to the
    // plain acknowledgement.
    return (/选择|请选/.test(text) && this.choice(seat)) || '收到'
  }

  private choice(seat: number) {
    const { town, host } = this.game
    const targets = chooseTargets(town, seat, host.random)
    const { shown } = town.person(seat)
    return targets.length ? `${verbs[shown]}：${targets.map(seatName).join('和')}` : ''
  }

  private act(seat: number) {
    const { town, talks, round } = this.game
    const { shown, isDead } = town.person(seat)
    const choice = this.choice(seat)
    // Round 1 is the first night. A robot with a choice to send doesn't ask for information as
    // well.
    const learns = (round === 1 ? learnsFirst : learnsLater).includes(shown) && !isDead
    if (choice) talks.say(seat, hostSeat, choice)
    else if (learns) talks.say(seat, hostSeat, `我是${roleName(shown)}，请告诉我今晚的信息`)
    if (!town.isEvil(seat) || isDead) return
    const victims = town.living.filter((other) => !town.isEvil(other))
    const victim = seatName(oneOf(victims, this.game.host.random))
    talks.say(seat, camp, round === 1 ? `我是${roleName(shown)}` : `今晚可以杀${victim}`)
  }

  private speak(seat: number) {
    const { town, host } = this.game
    // Checked when the delay is over, since the robot may have died after the speech was planned.
    if (town.person(seat).isDead) return
    const open = town.living.filter(
      (other) => other !== seat && !(town.isEvil(seat) && town.isEvil(other)),
    )
    const name = seatName(oneOf(open, host.random))
    this.game.speak(seat, host.random() < 0.4 ? `提名${name}` : `我怀疑${name}`)
  }

  private vote(seat: number) {
    const { town, ballot, host } = this.game
    const nominee = ballot.last!.beVoteSeqId
    const { isDead, canVote } = town.person(seat)
    if (!canVote || ballot.hasVoted(seat)) return
    // One accuser isn't enough. With two, a living robot's chance of a yes rises from 0.45 to
    // 0.65, and a dead one's from 0.15 to 0.35.
    const isSuspect = (this.suspects.get(nominee)?.size ?? 0) > 1
    // Dead players can vote yes only once, so they do it rarely.
    const chance = (isDead ? 0.15 : 0.45) + (isSuspect ? 0.2 : 0)
    // Robots vote no on themselves, and evil ones on their mates, whatever the chance.
    const spares = seat === nominee || (town.isEvil(seat) && town.isEvil(nominee))
    this.game.play(seat, { do: 'vote', agrees: !spares && host.random() < chance })
  }

  /** Lets each robot act once, at a random time between `from` and `until` seconds. */
  private plan(from: number, until: number, act: (seat: number) => void) {
    const { game } = this
    for (const seat of game.town.seats.filter((seat) => game.isBot(seat)))
      game.inPhase(this.between(from, until), () => act(seat))
  }

  private between(from: number, until: number) {
    return from + (until - from) * this.game.host.random()
  }
}
