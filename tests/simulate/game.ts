import type { Programs } from './bundle'
import { chanceFrom, randomBetween } from './chance'
import { Clock } from './clock'
import { Comparison } from './comparison'
import { Person } from './person'
import { act } from './player'
import { type RoomType, type RoomTypeName, roomTypes } from './roomTypes'
import { type Finding, maxOwnGiftItems, recoveryTime, Rules } from './rules'
import { RunLog } from './runLog'
import { setStrictSwitches, startServers } from './server'
import { TroubleSimulator } from './trouble'

export const startTime = Date.UTC(2027, 0, 5, 12)
/** Times in seconds. A run ends after `maxRunSeconds`, or `secondsAfterGame` after its game. */
const maxRunSeconds = 1500
const secondsAfterGame = 25
const giftEvery = 20
const commentEvery = 7

export interface Report {
  readonly findings: readonly Finding[]
  readonly seconds: number
  readonly phases: number
}

export interface GameOptions {
  /** Whether the servers send flags, seats and results as texts. */
  readonly sendsTexts?: boolean
  /** Called with each new log entry. */
  readonly print?: (what: string) => void
}

/** Plays one game of a real player with robots. The seed decides on everything that happens. */
export const playGame = async (
  programs: Programs,
  name: RoomTypeName,
  seed: number,
  { sendsTexts, print }: GameOptions = {},
): Promise<Report> => {
  const roomType: RoomType = roomTypes[name]
  const clock = new Clock(startTime)
  const chances = Array.from({ length: 6 }, (_, index) => chanceFrom(seed * 6 + index))
  const [serverChance, networkChance, phoneChance, playerChance, troubleChance, roomChance] =
    chances
  const { report, findings, reportError, note: log } = new RunLog(clock, print)
  const servers = startServers(programs.servers, clock, serverChance)
  log(`server switches: ${setStrictSwitches(servers, seed).join(', ') || 'none'}`)
  const player = servers.createPlayer({ nickName: '我', coins: 2000 })
  const room = servers.lobby.open({
    zType: roomType.zType,
    gameType: roomType.gameType,
    residents: Math.floor(randomBetween(roomChance, roomType.robots[0], roomType.robots[1] + 1)),
    waitsForPeople: true,
    hostPause: 3000,
    isPermanent: true,
    ...roomType.options,
  })
  const rules = new Rules(report, room)
  const note = (what: string) => {
    log(what)
    rules.noteEvent(what)
  }
  const context = { programs, clock, servers, room, pageSuffix: roomType.pageSuffix, sendsTexts }
  const person = new Person(context, {
    player,
    networkChance,
    phoneChance,
    note,
    report,
    reportError,
  })
  servers.lobby.enter(player, room, 'join')
  await person.open()

  const robots = () =>
    room.table.players.map((sitter) => sitter.player).filter(({ isBot }) => isBot)
  /** Lets a robot give roses. Each gift has a different `count`, by which it is recognised. */
  const giveRoses = (count: number) => {
    const [from, to = from] = robots()
    const [rose] = servers.gifts()
    if (from) room.showGift(room.table, { from, to, gift: rose, count })
    note(`${count} roses`)
  }
  const postComment = (text: string) => {
    const [robot] = robots()
    if (!roomType.showsBulletComments || !robot) return
    room.table.messages.postBarrage(robot, text)
    note(`bullet comment "${text}"`)
    rules.expect(`comment ${text}`, room.table.gId)
  }

  const firstTable = room.table
  const troubles = new TroubleSimulator(person, troubleChance, note)
  const comparison = new Comparison(person, rules, report, (ms) => clock.pass(ms))
  let second = 0
  let endedAt = Infinity

  for (; second < maxRunSeconds && second < endedAt + secondsAfterGame; second++) {
    const { begins, ends } = await troubles.step(second, rules.isReading)
    if (begins === 'reload') rules.forget()
    if (ends) comparison.plan(second)
    // Post a comment before each gift. The gift is pushed at once, so the phone gets it first, but
    // must still show the comment.
    if (second % commentEvery === 0 || second % giftEvery === 0) postComment(`第${second}句`)
    if (second % giftEvery === 0) giveRoses(maxOwnGiftItems + 1 + second / giftEvery)
    await clock.pass(1000)
    const now = person.serverStatus()
    if (rules.follow(now)) note(`game, phase, speaker: ${rules.turn}`)
    rules.check({
      phone: person.phone,
      now,
      secondsSinceTrouble: troubles.secondsSinceLast(second),
    })
    if (endedAt === Infinity && room.table !== firstTable) {
      endedAt = second
      postComment('gg')
    }
    if (troubles.isNoneActive && comparison.isDue(second)) await comparison.run(second)
    // Don't tap right after a comparison: it took time, and the rules haven't been checked since.
    else if (!person.phone.machine.isAsleep && !rules.isReading && playerChance() < 0.6) {
      const done = await act(person.phone, playerChance)
      if (done) note(done)
    }
  }
  const canHaveRead =
    troubles.secondsSinceLast(second) > recoveryTime && second - endedAt > recoveryTime
  if (canHaveRead && !rules.isBehind && !rules.isResultRead)
    report('the result is not shown long enough', `of game ${firstTable.gId}`)
  await person.phone.end()
  return { findings, seconds: second, phases: rules.phases }
}
