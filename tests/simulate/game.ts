import type { Programs } from './bundle'
import { between, chanceFrom } from './chance'
import { Clock } from './clock'
import { Comparison } from './comparison'
import { Diary } from './diary'
import { families, type Family, type FamilyName } from './families'
import { Person } from './person'
import { act } from './player'
import { type Finding, ownGifts, recovery, Rules } from './rules'
import { promiseLess, startServers } from './server'
import { Troubles } from './trouble'

export const start = Date.UTC(2027, 0, 5, 12)
/** seconds */
const longest = 1500
const afterTheEnd = 25
const giftEvery = 20
const lineEvery = 7

export interface Report {
  readonly findings: readonly Finding[]
  readonly seconds: number
  readonly phases: number
}

export interface GameOptions {
  /** The servers' flags, seats and results come as texts. */
  readonly sendsTexts?: boolean
  /** Hears all that happens. */
  readonly tell?: (what: string) => void
}

/** Plays one game with everything that the seed brings. */
export const playGame = async (
  programs: Programs,
  name: FamilyName,
  seed: number,
  { sendsTexts, tell }: GameOptions = {},
): Promise<Report> => {
  const family: Family = families[name]
  const clock = new Clock(start)
  const chances = Array.from({ length: 6 }, (_, index) => chanceFrom(seed * 6 + index))
  const [forServers, forLine, forPhone, forPlayer, forTrouble, forPlan] = chances
  const { find, findings, complain, note: write } = new Diary(clock, tell)
  const servers = startServers(programs.servers, clock, forServers)
  write(`switches: ${promiseLess(servers, seed)}`)
  const player = servers.createPlayer({ nickName: '我', coins: 2000 })
  const room = servers.lobby.open({
    zType: family.zType,
    gameType: family.gameType,
    residents: Math.floor(between(forPlan, family.robots[0], family.robots[1] + 1)),
    waitsForPeople: true,
    hostPause: 3000,
    isPermanent: true,
    ...family.options,
  })
  const rules = new Rules(find, room)
  const note = (what: string) => {
    write(what)
    rules.hear(what)
  }
  const stage = { programs, clock, servers, room, letter: family.letter, sendsTexts }
  const person = new Person(stage, { player, forLine, forPhone, note, find, complain })
  servers.lobby.enter(player, room, 'join')
  await person.open()

  const robots = () =>
    room.table.players.map((sitter) => sitter.player).filter(({ isBot }) => isBot)
  /** Robots give roses, which are known by their number. */
  const giveRoses = (count: number) => {
    const [from, to = from] = robots()
    const [rose] = servers.gifts()
    if (from) room.showGift(room.table, { from, to, gift: rose, count })
    note(`${count} roses`)
  }
  const writeLine = (text: string) => {
    const [writer] = robots()
    if (!family.hasBarrage || !writer) return
    room.table.messages.postBarrage(writer, text)
    note(`line "${text}"`)
    rules.expect(`line ${text}`, room.table.gId)
  }

  const first = room.table
  const troubles = new Troubles(person, forTrouble, note)
  const comparison = new Comparison(person, rules, find, (ms) => clock.pass(ms))
  let second = 0
  let overAt = Infinity

  for (; second < longest && second < overAt + afterTheEnd; second++) {
    const { begins, ends } = await troubles.step(second, rules.isReading)
    if (begins === 'reload') rules.forget()
    if (ends) comparison.plan(second)
    // A gift comes at once, and must not overtake what was written before it.
    if (second % lineEvery === 0 || second % giftEvery === 0) writeLine(`第${second}句`)
    if (second % giftEvery === 0) giveRoses(ownGifts + 1 + second / giftEvery)
    await clock.pass(1000)
    const now = person.truth()
    if (rules.follow(now)) note(`game, phase, speaker: ${rules.turn}`)
    rules.check({ phone: person.phone, now, calm: troubles.calmFor(second) })
    if (overAt === Infinity && room.table !== first) {
      overAt = second
      writeLine('gg')
    }
    if (troubles.areOver && comparison.isDue(second)) await comparison.make(second)
    // Closing took some time, of which the rules know nothing yet.
    else if (!person.phone.machine.isAsleep && !rules.isReading && forPlayer() < 0.6) {
      const done = await act(person.phone, forPlayer)
      if (done) note(done)
    }
  }
  const sawEnd = troubles.calmFor(second) > recovery && second - overAt > recovery
  if (sawEnd && !rules.isBehind && !rules.isResultRead)
    find('the result does not show long enough to be read', `of game ${first.gId}`)
  await person.phone.end()
  return { findings, seconds: second, phases: rules.phases }
}
