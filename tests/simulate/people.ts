import { MessageType } from '../../src/records'
import type { Programs } from './bundle'
import { chanceFrom } from './chance'
import { Clock } from './clock'
import { Comparison } from './comparison'
import { Diary } from './diary'
import { families, type Family, type FamilyName } from './families'
import { type GameOptions, type Report, start } from './game'
import { Habits } from './habits'
import { Person, type Stage } from './person'
import { presentIn, Rules } from './rules'
import { startServers } from './server'
import { Troubles } from './trouble'

const names = ['甲', '乙', '丙', '丁']
/** seconds */
const length = 300
/** At the end of each round nobody does anything, and the phones are compared. */
const round = 30
const quietFrom = 18
/** Seconds of good line until a phone leaves a room in which its player no longer is. */
const farewell = 20
/** Banners of gifts that a room shows at once. */
const lanes = 2

/** Somebody in the room, and what is known of him. */
const invite = async (stage: Stage, diary: Diary, name: string, seed: number) => {
  const { servers, room, clock } = stage
  const [forLine, forPhone, forTrouble, forHabits] = Array.from({ length: 4 }, (_, index) =>
    chanceFrom(seed * 4 + index),
  )
  const note = (what: string) => {
    diary.note(`${name}: ${what}`)
    rules.hear(what)
  }
  const find = (rule: string, detail: string) => diary.find(rule, `${name}: ${detail}`)
  const rules = new Rules(find, room)
  const player = servers.createPlayer({ nickName: name, coins: 2000 })
  const { complain } = diary
  const person = new Person(stage, { player, forLine, forPhone, note, complain })
  servers.lobby.enter(player, room, room.table.isRunning ? 'spectate' : 'join')
  await person.open()
  return {
    person,
    rules,
    note,
    troubles: new Troubles(person, forTrouble, note),
    habits: new Habits(name, room.zId, forHabits),
    comparison: new Comparison(person, rules, find, (ms) => clock.pass(ms)),
    find,
    /** Seconds for which his phone has shown the room without him. */
    strangeFor: 0,
  }
}

/** Up to four people with phones of their own, and robots, in one room of some kind. */
export const playTogether = async (
  programs: Programs,
  seed: number,
  { sendsTexts, tell }: GameOptions = {},
): Promise<Report> => {
  const kinds = Object.keys(families) as FamilyName[]
  const name = kinds[seed % kinds.length]
  const { zType, gameType, letter, options }: Family = families[name]
  const clock = new Clock(start)
  const diary = new Diary(clock, tell)
  const servers = startServers(programs.servers, clock, chanceFrom(seed))
  const room = servers.lobby.open({
    zType,
    gameType,
    robotsEvery: 2000,
    isPermanent: true,
    ...options,
  })
  const stage: Stage = { programs, clock, servers, room, letter, sendsTexts }
  const count = 2 + (Math.floor(seed / kinds.length) % 3)
  const people: Awaited<ReturnType<typeof invite>>[] = []
  for (const [index, who] of names.slice(0, count).entries())
    people.push(await invite(stage, diary, who, seed * 4 + index))

  let { table } = room
  let lastId = 0
  /** Whatever somebody writes or gives shows to all who are there. */
  const announce = (second: number) => {
    if (room.table !== table) lastId = 0
    table = room.table
    const { msg } = table.messages.shownTo(people[0].person.player)
    const news = msg.filter(({ mId }) => mId > lastId)
    const gifts = news.filter(({ mType }) => mType === MessageType.gift)
    for (const { mType, content } of news) {
      const isLine = mType === MessageType.barrage
      const what = isLine ? `line ${content}` : presentIn(content)
      // Of more gifts than there are lanes, or after an outage, each may have only a moment. They may
      // come as pushes alone, which are lost without a connection.
      for (const { person, rules, troubles } of people) {
        const isSeen = gifts.length <= lanes && troubles.calmFor(second) && person.line.isConnected
        if (isLine || isSeen) rules.expect(what, table.gId)
      }
    }
    lastId = table.messages.lastId
  }

  for (let second = 0; second < length; second++) {
    for (const { rules, troubles, comparison } of people) {
      const { begins } = await troubles.step(second, rules.isReading)
      if (begins === 'reload') rules.forget()
      if (second % round === quietFrom) comparison.plan(second)
    }
    await clock.pass(1000)
    announce(second)
    for (const member of people) {
      const { person, rules, troubles, habits, comparison, note, find } = member
      const { phone } = person
      const isInside = phone.app.pageStack().some((page) => /game.?$/.test(page))
      const isThere = room.table.has(person.player)
      const isStrange = isInside && !isThere && troubles.calmFor(second) > 0
      member.strangeFor = isStrange ? member.strangeFor + 1 : 0
      if (member.strangeFor === farewell)
        find('a phone shows a room without its player', rules.turn)
      if (!isInside || !isThere) {
        rules.forget()
        const done = !phone.machine.isAsleep && (await habits.step(phone))
        if (done) note(done)
        continue
      }
      const now = person.truth()
      if (rules.follow(now)) note(`game, phase, speaker: ${rules.turn}`)
      rules.check({ phone, now, calm: troubles.calmFor(second) })
      if (troubles.areOver && comparison.isDue(second)) await comparison.make(second)
      else if (second % round < quietFrom && !phone.machine.isAsleep && !rules.isReading) {
        const done = await habits.step(phone)
        if (done) note(done)
      }
    }
  }
  for (const { person } of people) await person.phone.end()
  return { findings: diary.findings, seconds: length, phases: people[0].rules.phases }
}
