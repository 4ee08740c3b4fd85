/*
 * Drives the robots of a party room by randomised timers. The code relies on step being called
 * again and again: while people are present it runs the actions whose time has come, and in a
 * deserted room it drops the timers. Actions post messages or change seats, and the end of the
 * same step compares a short summary of the table with the last one pushed, sending new statuses
 * if they differ. Timers, recent lines and the last speaker are kept per room between steps.
 */
import { MessageType, type StorytellerStatus } from '../../../src/records'
import { gifts } from '../../gifts'
import { weakMemoize } from '../../weakMemoize'
import type { Player } from '../../world'
import type { Lobby } from '../lobby'
import type { Room } from '../room'
import { statusFor } from '../status'
import { canSpeak, notesOf, postPublic } from '../story/roomNotes'
import { Removal } from '../table'
import { infoOf } from './partyInfo'
import { greetings, talkOf } from './lines'

/** Number of robots that join a party created by a player, and number of those that take a seat. */
const guests = { most: 6, seated: 3 }
const openingMessageCount = 4
const maxKeptMessages = 60
/**
 * A robot sits down in moveAbout only when more seats than this are free: with three free, two
 * remain afterwards.
 */
const seatsForPeople = 2

type Pause = readonly [least: number, most: number]
const pauses = {
  guest: [3000, 4000],
  line: [6000, 15_000],
  answer: [2000, 4000],
  gift: [25_000, 35_000],
  move: [20_000, 40_000],
  cool: [10_000, 10_000],
} satisfies Record<string, Pause>

/** Lets a party's robots chat, give gifts and change places while a real player is in the room. */
class RobotActivity {
  private readonly due = new Map<string, number>()
  private readonly saidLately: string[] = []
  private lastSpeaker?: Player
  private guestCount = 0
  private hasBegun = false
  private lastPushed = ''
  private notifiedRemoved = new Set<Player>()

  constructor(private readonly room: Room) {}

  step(lobby: Lobby) {
    const { room } = this
    if (room.presence.isDeserted) {
      // Robots still in the room count as guests already, so a returning person doesn't get six
      // more on top of them.
      this.guestCount = this.robots.length
      // Otherwise the times that passed while nobody was there would all be due at once on
      // someone's return.
      this.due.clear()
    } else {
      this.begin()
      this.runDueActions()
    }
    this.pushChanges(lobby)
  }

  /** Call when a player has written: a robot replies a few seconds later. */
  answer() {
    this.plan('answer')
  }

  private begin() {
    // Without robots nobody could say the opening lines, so hasBegun stays false and the next step
    // tries again.
    if (this.hasBegun || !this.robots.length) return
    this.hasBegun = true
    const notes = notesOf(this.room)
    if (this.room.options.isPermanent) {
      notes.bulletin ||= talkOf(infoOf(this.room).tag).notice
      this.room.table.messages.post(MessageType.log, notes.bulletin)
      for (let i = 0; i < openingMessageCount; i++) this.speak()
    }
  }

  private runDueActions() {
    if (!this.room.options.isPermanent && this.guestCount < guests.most)
      this.every('guest', () => this.addGuest())
    this.every('line', () => this.speak())
    this.every('gift', () => this.giveGift())
    this.every('move', () => this.moveAbout())
    this.every('cool', () => {
      const info = infoOf(this.room)
      // Closes a 200th of the gap, rounded up: 1000 against a usual 600 loses 2, and 601 still
      // loses 1, so heat gets all the way down. From below, a gap under 200 rounds to zero and
      // stays.
      info.heat -= Math.ceil((info.heat - info.usualHeat) / 200)
    })
    if (this.isDue('answer')) {
      // A reply is given once per plan, so its timer is removed, not set again as in every.
      this.due.delete('answer')
      this.speak(talkOf(infoOf(this.room).tag).answers)
    }
    this.room.table.messages.keepNewest(maxKeptMessages)
  }

  private get seated() {
    return this.room.table.players.map(({ player }) => player).filter(({ isBot }) => isBot)
  }

  private get robots() {
    const { host, watchers } = this.room
    return [...(host?.isBot ? [host] : []), ...this.seated, ...watchers]
  }

  private plan(what: keyof typeof pauses) {
    const [least, most] = pauses[what]
    const { services } = this.room
    // Planning again replaces the earlier time, so another message puts off a pending answer. A
    // random value of 0.5 gives an answer after 3000 ms.
    this.due.set(what, services.now() + least + services.random() * (most - least))
  }

  private isDue(what: keyof typeof pauses) {
    return (this.due.get(what) ?? Infinity) <= this.room.services.now()
  }

  /**
   * The first call only plans the action. A due action is planned anew from the present time
   * before it runs, so a late step causes one run and no catching up.
   */
  private every(what: keyof typeof pauses, act: () => void) {
    const isDue = this.isDue(what)
    if (isDue || !this.due.has(what)) this.plan(what)
    if (isDue) act()
  }

  private pick<T>(list: readonly T[]): T | undefined {
    // An empty list yields index 0 and thus undefined, which callers must handle.
    return list[Math.floor(this.room.services.random() * list.length)]
  }

  private addGuest() {
    const { room } = this
    const seat = room.emptySeat()
    // The count rises for watchers too, which is what ends the arrivals at six.
    if (this.guestCount++ >= guests.seated || seat === undefined) {
      room.watchers.add(room.services.newBot())
      return
    }
    room.addBot(seat)
    this.speak(greetings, [room.table.seats[seat]!.player])
  }

  private speak(lines = talkOf(infoOf(this.room).tag).lines, speakers = this.robots) {
    const { table } = this.room
    const place = { room: this.room, table }
    // Skipping the last speaker means that a lone robot doesn't talk to itself: with no candidate
    // left, nothing is posted.
    const speaker = this.pick(
      speakers.filter(
        (robot) => robot !== this.lastSpeaker && canSpeak(place, table.seatOf(robot) ?? -1),
      ),
    )
    const line = this.pick(lines.filter((line) => !this.saidLately.includes(line)))
    if (!speaker || !line) return
    this.lastSpeaker = speaker
    this.saidLately.push(line)
    if (this.saidLately.length > 6) this.saidLately.shift()
    postPublic(place, speaker, line)
  }

  private giveGift() {
    const { room } = this
    const from = this.pick(this.robots)
    const to = room.host && room.host !== from ? room.host : this.pick(this.seated)
    const isRich = room.services.random() < 0.35
    const gift = this.pick(gifts().filter(({ isSvga }) => !!isSvga === isRich))
    if (!from || !to || from === to || !gift) return
    const count = isRich ? 1 : (this.pick([1, 1, 3, 5, 10]) ?? 1)
    room.showGift(room.table, { from, to, gift, count })
  }

  /** Lets a robot sit down, or leave its seat to listen. */
  private moveAbout() {
    const { room, seated } = this
    const { seats } = room.table
    const free = [...seats.keys()].slice(0, room.max).filter((seat) => !seats[seat])
    // Robots get up only if at least two are seated, so this never takes the last one from its
    // seat.
    const sits = seated.length < 2 || room.services.random() < 0.5
    const robot = this.pick(sits ? [...room.watchers] : seated)
    if (!robot) return
    if (!sits) {
      room.vacate(robot)
      room.watchers.add(robot)
    } else if (free.length > seatsForPeople) {
      room.watchers.delete(robot)
      room.sitDown(robot, this.pick(free)!)
    }
  }

  /** Pushes changes of the room to all phones, before their next poll. */
  private pushChanges(lobby: Lobby) {
    const { room } = this
    const { table, services } = room
    const event = 'OstravelGameStatusResponse'
    for (const [player, why] of table.removed) {
      if (why === Removal.kicked && !this.notifiedRemoved.has(player))
        services.push(player, { event, code: why, content: 'ping' })
    }
    // Forgets players who are no longer listed as removed, so a later kick notifies them again.
    this.notifiedRemoved = new Set(table.removed.keys())

    const place = { room, table }
    const seats = table.seats.map(
      (sitter, seat) =>
        sitter && [sitter.player.record.userBase.tolvaneId, canSpeak(place, seat)].join(),
    )
    // For example, "17;5,true;" stands for last message 17, player 5 able to speak in the first
    // seat, and an empty second seat. A change of heat alone causes no push.
    const news = [table.messages.lastId, ...seats].join(';')
    if (news === this.lastPushed) return
    this.lastPushed = news
    for (const player of room.presence.audience(table)) {
      const content = statusFor(lobby, place, player) as StorytellerStatus
      services.push(player, { event, content })
    }
  }
}

export const activityOf = weakMemoize((room: Room) => new RobotActivity(room))
