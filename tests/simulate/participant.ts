import { chanceFrom, pick } from './chance'
import { Comparison } from './comparison'
import { Habits, mayLeaveRoom, type PreferredTaps } from './habits'
import { Person, type Room, type RunContext } from './person'
import { RoomMatchCheck } from './roomMatchCheck'
import { readingSeconds, Rules } from './rules'
import type { RunLog } from './runLog'
import { TroubleSimulator } from './trouble'

/** Time that a phone may take to leave a room after the player's tap, in seconds. */
const leaveTimeout = 20

export interface ParticipantOptions {
  readonly context: RunContext
  /** A room that the player may visit for a while. */
  readonly otherRoom: Room
  readonly runLog: RunLog
  readonly name: string
  readonly seed: number
  readonly pass: (ms: number) => Promise<void>
}

/** One of several real players in a room, with a phone. */
export class Participant {
  readonly person: Person
  readonly rules: Rules
  private readonly comparison: Comparison
  private readonly troubles: TroubleSimulator
  private readonly habits: Habits
  private readonly roomMatchCheck: RoomMatchCheck
  private second = 0
  /** Second in which the player last tapped a button that may lead out of the room. */
  private lastExitTap = -Infinity

  constructor(private readonly options: ParticipantOptions) {
    const { context, otherRoom, runLog, name, seed, pass } = options
    const { servers, room } = context
    const [networkChance, phoneChance, troubleChance, habitsChance] = Array.from(
      { length: 4 },
      (_, index) => chanceFrom(seed * 4 + index),
    )
    const { reportError } = runLog
    const { note } = this
    const report = (rule: string, detail: string) => runLog.report(rule, `${name}: ${detail}`)
    const player = servers.createPlayer({ nickName: name, coins: 2000 })
    const time = pick(habitsChance, [readingSeconds.brief, readingSeconds.long])
    this.rules = new Rules(report, room, () => (this.isHost ? readingSeconds.brief : time))
    this.person = new Person(context, {
      player,
      networkChance,
      phoneChance,
      note,
      report,
      reportError,
    })
    this.comparison = new Comparison(this.person, this.rules, report, pass)
    this.troubles = new TroubleSimulator(this.person, troubleChance, note)
    this.habits = new Habits(name, [room.zId, room.zId, otherRoom.zId], habitsChance)
    this.roomMatchCheck = new RoomMatchCheck(report)
  }

  private readonly note = (what: string) => {
    const { runLog, name } = this.options
    runLog.note(`${name}: ${what}`)
    this.rules.noteEvent(what)
  }

  /** Seconds since the last trouble of the phone or its connection; 0 while there is one. */
  get secondsSinceTrouble() {
    return this.troubles.secondsSinceLast(this.second)
  }

  /** Lets troubles of the phone and its connection begin and end. Call every second. */
  async updateTroubles(second: number) {
    this.second = second
    const { begins } = await this.troubles.step(second, this.rules.isReading)
    if (begins === 'reload') this.rules.forget()
  }

  planComparison() {
    this.comparison.plan(this.second)
  }

  /**
   * Checks what the phone shows, and normally lets the player tap. If `isQuiet` is set, players in
   * the room don't tap, so that each phone can be compared with a new one.
   */
  async checkAndAct(isQuiet: boolean) {
    const { rules, person, comparison, second } = this
    if (!this.checkRoomMatch()) {
      rules.forget()
      return this.act()
    }
    const now = person.serverStatus()
    if (rules.follow(now)) this.note(`game, phase, speaker: ${rules.turn}`)
    rules.check({ phone: person.phone, now, secondsSinceTrouble: this.secondsSinceTrouble })
    if (this.troubles.isNoneActive && comparison.isDue(second)) await comparison.run(second)
    else if (!isQuiet && !rules.isReading) await this.act()
  }

  /** Compares phone and servers. Returns whether the player is in this run's room on both. */
  private checkRoomMatch() {
    const { person, rules, secondsSinceTrouble } = this
    const { phone, player } = person
    const { lobby } = this.options.context.servers
    const shown = lobby.rooms.get(Number(phone.game.roomId))
    const presence = {
      showsRoom: phone.app.pageStack().some((page) => /game.?$/.test(page)),
      isInShownRoom: !!shown?.table.has(player),
      isInAnyRoom: !!lobby.placeOf(player),
    }
    const mayHaveLeft = this.second - this.lastExitTap < leaveTimeout
    this.roomMatchCheck.check(phone, presence, {
      secondsSinceTrouble,
      mayHaveLeft,
      turn: rules.turn,
    })
    return presence.showsRoom && presence.isInShownRoom && shown === this.options.context.room
  }

  private get isHost() {
    return this.options.context.room.host === this.person.player
  }

  private get preferredTaps(): PreferredTaps {
    const { person, rules, isHost } = this
    if (person.network.state === 'losesRoomActions') return 'placeChanges'
    return isHost && rules.isBetweenGames ? 'hostActions' : undefined
  }

  private async act() {
    const { phone } = this.person
    if (phone.machine.isAsleep) return
    const done = await this.habits.step(phone, this.preferredTaps)
    if (!done) return
    this.note(done)
    if (mayLeaveRoom(done)) this.lastExitTap = this.second
  }
}
