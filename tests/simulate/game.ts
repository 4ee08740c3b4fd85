import type { Programs } from './bundle'
import { between, chanceFrom } from './chance'
import { Clock } from './clock'
import { families, type Family, type FamilyName } from './families'
import { Line } from './line'
import { startPhone } from './phone'
import { act } from './player'
import { type Finding, ownGifts, recovery, Rules } from './rules'
import { closePanels, difference, textsOn } from './screen'
import { startServers } from './server'
import { nextTrouble } from './trouble'

const start = Date.UTC(2027, 0, 5, 12)
/** seconds */
const longest = 1500
const afterTheEnd = 25
const giftEvery = 20
/** Seconds that a phase must still last: its panels go by themselves before its end. */
const rest = 8
/** The servers must have told the same for so long before two clients are compared. */
const settling = 5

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
  { app: program, servers: serverProgram }: Programs,
  name: FamilyName,
  seed: number,
  { sendsTexts, tell }: GameOptions = {},
): Promise<Report> => {
  const family: Family = families[name]
  const clock = new Clock(start)
  const chances = Array.from({ length: 6 }, (_, index) => chanceFrom(seed * 6 + index))
  const [forServers, forLine, forPhone, forPlayer, forTrouble, forPlan] = chances

  const events: string[] = []
  const note = (what: string) => {
    events.push(`${((clock.now - start) / 1000).toFixed(1)} ${what}`)
    tell?.(events.at(-1)!)
    rules.hear(what)
  }
  const findings: Finding[] = []
  const find = (rule: string, detail: string) => {
    if (findings.some((finding) => finding.rule === rule)) return
    findings.push({ rule, detail, events: events.slice(-25) })
    tell?.(`!!! ${rule}: ${detail}`)
  }

  const rules = new Rules(find, name)

  const servers = startServers(serverProgram, clock, forServers)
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
  const uid = servers.signIn(player, 'phone')
  servers.lobby.enter(player, room, 'join')

  const storage = new Map<string, string>()
  const kept = {
    uid,
    userInfo: player.record,
    deviceId: 'phone',
    realNameStatus: 1,
    youngStatus: '2',
  }
  for (const [key, value] of Object.entries(kept)) storage.set(key, JSON.stringify(value))
  const complain = (text: string) => find(`error: ${text.split('\n')[0].slice(0, 80)}`, text)

  const line = new Line(clock, servers, forLine, note, sendsTexts)
  const page = `/pages/affair/game${family.letter}/game${family.letter}`
  const open = (address: string) =>
    startPhone({ program, clock, line, chance: forPhone, storage, address, complain })
  let phone = await open(`http://phone.test/#${page}?gId=${room.table.gId}&zId=${room.zId}`)

  const truth = () => {
    servers.lobby.step()
    const status = servers.statusFor(servers.lobby, { room, table: room.table }, player)
    return { ...status, votes: servers.rooms.votesSeenBy(player) }
  }
  /** The same screen on a phone that joins now, while the servers' time stands still. */
  const joinAfresh = async () => {
    const own = new Clock(clock.now)
    const fresh = await startPhone({
      program,
      clock: own,
      line: new Line(own, servers, chanceFrom(1), () => {}, sendsTexts),
      chance: chanceFrom(1),
      storage: new Map(Object.entries({ ...phone.window.localStorage })),
      address: phone.address,
      complain: () => {},
    })
    await own.pass(6000)
    await closePanels(fresh, (ms) => own.pass(ms))
    const texts = textsOn(fresh)
    await fresh.end()
    return texts
  }

  /** Robots give roses, which are known by their number. */
  const giveRoses = (count: number) => {
    const robots = room.table.players.map((sitter) => sitter.player).filter(({ isBot }) => isBot)
    const [from, to = from] = robots
    const [rose] = servers.gifts()
    if (from) room.showGift(room.table, { from, to, gift: rose, count })
    note(`${count} roses`)
  }

  const first = room.table
  let plan = nextTrouble(forTrouble)
  let startsAt = plan.after
  let endsAt = Infinity
  let calmSince = 0
  let compared = true
  let comparesAt = 0
  let suspects: string[] = []
  let second = 0
  let overAt = Infinity

  for (; second < longest && second < overAt + afterTheEnd; second++) {
    const { trouble } = plan
    // A result that somebody was reading doesn't come again.
    if (second === startsAt && trouble.kind === 'reload' && rules.isReading) startsAt += 1
    if (second === startsAt) {
      note(`--- ${trouble.kind} for ${trouble.lasts} s`)
      endsAt = second + trouble.lasts
      if (trouble.kind === 'reload') {
        const { address } = phone
        await phone.end()
        phone = await open(address)
      } else if (trouble.kind === 'locked') {
        await phone.setHidden(true)
        line.dropSockets()
        phone.machine.isAsleep = true
      } else line.setState(trouble.kind)
    }
    if (second === endsAt) {
      note(`--- end of ${trouble.kind}`)
      if (trouble.kind === 'locked') {
        phone.machine.isAsleep = false
        await phone.setHidden(false)
      }
      line.setState('good')
      plan = nextTrouble(forTrouble)
      startsAt = second + plan.after
      endsAt = Infinity
      calmSince = second
      compared = false
      comparesAt = second + recovery
      suspects = []
    }
    const isCalm = endsAt === Infinity
    if (second % giftEvery === 0) giveRoses(ownGifts + 1 + second / giftEvery)
    await clock.pass(1000)
    const now = truth()
    const left = now.game.overTime - now.game.serverTime
    if (rules.follow(now)) note(`game, phase, speaker: ${rules.turn}`)
    rules.check({ phone, now, calm: isCalm ? second - calmSince : 0 })
    if (overAt === Infinity && room.table !== first) overAt = second
    const isSettled = rules.stableFor >= settling && !rules.isBehind && !(left > 0 && left < rest)
    if (!compared && isCalm && second >= comparesAt && isSettled && !rules.isReading) {
      const pass = async (ms: number) => {
        await clock.pass(ms)
        rules.look(phone)
      }
      await closePanels(phone, pass, () => rules.isReading)
      // Closing took some time, and the game may have gone on.
      const isStill = rules.isStill(truth())
      const different = isStill ? difference(textsOn(phone), await joinAfresh()) : []
      // What the next poll mends is no fault: it must differ twice.
      const lasting = different.filter((text) => suspects.includes(text))
      compared = isStill && (!different.length || suspects.length > 0)
      suspects = different
      comparesAt = second + 3
      const places = new Set(lasting.map((text) => /[\w-]{2,}/.exec(text)?.[0]))
      if (places.size)
        find(`differs from a fresh client in ${[...places].slice(0, 3)}`, lasting.join('\n'))
    }
    // Closing took some time, of which the rules know nothing yet.
    else if (!phone.machine.isAsleep && !rules.isReading && forPlayer() < 0.6) {
      const done = await act(phone, forPlayer)
      if (done) note(done)
    }
  }
  const sawEnd = second - Math.max(calmSince, overAt) > recovery && endsAt === Infinity
  if (sawEnd && !rules.isBehind && !rules.isResultRead)
    find('the result does not show long enough to be read', `of game ${first.gId}`)
  await phone.end()
  return { findings, seconds: second, phases: rules.phases }
}
