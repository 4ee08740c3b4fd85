/*
 * Plays one simulated person second by second: troubles disturb his phone, the rules compare what
 * it shows with the true state, and his habits make him tap. In each second suffer has to run
 * before live, because it sets the second that calm, live and planComparison read. Outside his
 * room the rules forget and he may only tap; inside it they check first, and a comparison that is
 * due takes the place of a tap.
 */
import { chanceFrom, pick } from './chance'
import { Comparison } from './comparison'
import type { Diary } from './diary'
import { Habits, leaves, type Mood } from './habits'
import { Person, type Room, type Stage } from './person'
import { reading, Rules } from './rules'
import { Troubles } from './trouble'
import { Whereabouts } from './whereabouts'

/** Seconds that an answer may take to lead out of a room. */
const longestFarewell = 20

export interface Invitation {
  readonly stage: Stage
  /** He may go there for a while. */
  readonly other: Room
  readonly diary: Diary
  readonly name: string
  readonly seed: number
  readonly pass: (ms: number) => Promise<void>
}

/** Somebody with a phone of his own in a room with others. */
export class Guest {
  readonly person: Person
  readonly rules: Rules
  private readonly comparison: Comparison
  private readonly troubles: Troubles
  private readonly habits: Habits
  private readonly whereabouts: Whereabouts
  private second = 0
  /** The second in which he last wanted to leave. */
  private leftAt = -Infinity

  constructor(private readonly invitation: Invitation) {
    const { stage, other, diary, name, seed, pass } = invitation
    const { servers, room } = stage
    // Separate streams keep extra draws for one purpose from shifting the others. Seed 3 gives 12
    // to 15 and seed 4 gives 16 to 19, so guests with different whole seeds share none.
    const [forLine, forPhone, forTrouble, forHabits] = Array.from({ length: 4 }, (_, index) =>
      chanceFrom(seed * 4 + index),
    )
    const { complain } = diary
    const { note } = this
    const find = (rule: string, detail: string) => diary.find(rule, `${name}: ${detail}`)
    const player = servers.createPlayer({ nickName: name, coins: 2000 })
    const time = pick(forHabits, [reading.brief, reading.long])
    // The rules must exist before anything calls note, which passes its text to them. The callback
    // reads this.person only when called, since that is set afterwards, and so follows a change of
    // host.
    this.rules = new Rules(find, room, () => (this.isHost ? reading.brief : time))
    this.person = new Person(stage, { player, forLine, forPhone, note, find, complain })
    this.comparison = new Comparison(this.person, this.rules, find, pass)
    this.troubles = new Troubles(this.person, forTrouble, note)
    // His own room is listed twice and the other once, so two of the three searches lead back to
    // his own.
    this.habits = new Habits(name, [room.zId, room.zId, other.zId], forHabits)
    this.whereabouts = new Whereabouts(find)
  }

  /**
   * An arrow function, because it is handed on without its object and still needs this.
   */
  private readonly note = (what: string) => {
    const { diary, name } = this.invitation
    diary.note(`${name}: ${what}`)
    this.rules.hear(what)
  }

  /** Seconds of good line since the last trouble; 0 during one. */
  get calm() {
    return this.troubles.calmFor(this.second)
  }

  /** What befalls his phone and line in this second. */
  async suffer(second: number) {
    this.second = second
    const { begins } = await this.troubles.step(second, this.rules.isReading)
    if (begins === 'reload') this.rules.forget()
  }

  planComparison() {
    this.comparison.plan(this.second)
  }

  /** What his phone shows after this second, and what he does then. */
  async live(isQuiet: boolean) {
    const { rules, person, comparison, second } = this
    if (!this.isInRoom()) {
      rules.forget()
      return this.act()
    }
    const now = person.truth()
    if (rules.follow(now)) this.note(`game, phase, speaker: ${rules.turn}`)
    rules.check({ phone: person.phone, now, calm: this.calm })
    // A comparison may fall in a quiet second or while he reads; a tap may not.
    if (this.troubles.areOver && comparison.isDue(second)) await comparison.make(second)
    else if (!isQuiet && !rules.isReading) await this.act()
  }

  /** Phone and servers have him in the room of all. */
  private isInRoom() {
    const { person, rules, calm } = this
    const { phone, player } = person
    const { lobby } = this.invitation.stage.servers
    const shown = lobby.rooms.get(Number(phone.game.roomId))
    const place = {
      isInside: phone.app.pageStack().some((page) => /game.?$/.test(page)),
      isThere: !!shown?.table.has(player),
      isSomewhere: !!lobby.placeOf(player),
    }
    // A tap to leave in second 100 counts up to second 119. The initial -Infinity makes this false
    // until the first such tap.
    const hasLeft = this.second - this.leftAt < longestFarewell
    this.whereabouts.check(phone, place, { calm, hasLeft, turn: rules.turn })
    // Being seated in the other room counts as away, because the rules were built for stage.room.
    return place.isInside && place.isThere && shown === this.invitation.stage.room
  }

  private get isHost() {
    return this.invitation.stage.room.host === this.person.player
  }

  private get mood(): Mood {
    const { person, rules, isHost } = this
    if (person.line.state === 'losesSteps') return 'restless'
    return isHost && rules.isBetweenGames ? 'hosting' : undefined
  }

  private async act() {
    const { phone } = this.person
    if (phone.machine.isAsleep) return
    const done = await this.habits.step(phone, this.mood)
    if (!done) return
    this.note(done)
    if (leaves(done)) this.leftAt = this.second
  }
}
