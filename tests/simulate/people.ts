import type { Move } from '../../sandbox/rooms/kind'
import { hostSeat } from '../../src/records'
import type { Programs } from './bundle'
import { chanceFrom } from './chance'
import { Clock } from './clock'
import { Diary } from './diary'
import { type Family, familyOf, type GatheringName, gatherings } from './families'
import { type GameOptions, type Report, start } from './game'
import { Guest } from './guest'
import { names } from './habits'
import { News } from './news'
import type { Player, Room, Stage } from './person'
import { promiseLess, type Servers, startServers } from './server'

/** seconds */
const length = 300
/** At the end of each round nobody does anything, and the phones are compared. */
const round = 30
const quietFrom = 18
/** A game is cut short after that: there must be time for a second one. */
const longestGame = 80
const hour = 3600_000

/** Only its storyteller ends his game; any other is played to its end at once. */
const cutShort = ({ table: { game }, kind, services }: Room) => {
  if (!kind.hasStoryteller) return game?.step(services.now() + hour)
  game?.skipPhase()
  game?.play(hostSeat, { do: 'over', result: 1 } as Move)
}

/** What a host makes of his room, one right after the other. */
const turns: { readonly [Name in GatheringName]?: readonly GatheringName[] } = {
  team: ['cards', 'auto'],
  lancelot: ['cards', 'team'],
  auto: ['cards', 'team'],
  cards: ['auto', 'cards'],
}
/** Seconds after a game: others still read how it ended. */
const turnsAt = [4, 7]

/** Has the host turn the room after each game; to be called every second. */
const turner = ({ lobby }: Servers, room: Room) => {
  let { table } = room
  let endedAt = 0
  let plan: readonly GatheringName[] = []
  return (second: number) => {
    if (room.table !== table) {
      ;({ table } = room)
      endedAt = second
      plan = turns[familyOf(room)] ?? []
    }
    const name = plan[turnsAt.indexOf(second - endedAt)]
    const { host } = room
    if (name && host && !host.isBot && !table.isRunning)
      room.changeKind(host, lobby.kindOf(gatherings[name]))
  }
}

/** The first to come leads the room, where nobody does. */
const sitDown = ({ lobby }: Servers, room: Room, player: Player) => {
  const leads = !!room.kind.hasStoryteller && !room.host
  lobby.enter(player, room, leads || room.table.isRunning ? 'spectate' : 'join')
  if (leads) room.sitDown(player, hostSeat)
}

/** Up to four people with phones of their own, and robots, in one room of some kind. */
export const playTogether = async (
  programs: Programs,
  seed: number,
  { sendsTexts, tell }: GameOptions = {},
): Promise<Report> => {
  const kinds = Object.keys(gatherings) as GatheringName[]
  const { zType, gameType, letter, options }: Family = gatherings[kinds[seed % kinds.length]]
  const clock = new Clock(start)
  const diary = new Diary(clock, tell)
  const servers = startServers(programs.servers, clock, chanceFrom(seed))
  diary.note(`switches: ${promiseLess(servers, seed)}`)
  const room = servers.lobby.open({
    zType,
    gameType,
    robotsEvery: 2000,
    isPermanent: true,
    ...options,
  })
  const other = servers.lobby.open({ isPermanent: true })
  const stage: Stage = { programs, clock, servers, room, letter, sendsTexts }

  const guests: Guest[] = []
  const news = new News(room, guests)
  const pass = async (ms: number) => {
    await clock.pass(ms)
    news.announce()
  }
  /** While one phone is compared, nothing must pass the others unseen. */
  const passWatched = async (ms: number) => {
    await pass(ms)
    for (const { rules, person } of guests) rules.look(person.phone)
  }
  const count = 2 + (Math.floor(seed / kinds.length) % 3)
  for (const [index, name] of names.slice(0, count).entries()) {
    const guest = new Guest({
      stage,
      other,
      diary,
      name,
      seed: seed * 4 + index,
      pass: passWatched,
    })
    sitDown(servers, room, guest.person.player)
    await guest.person.open()
    guests.push(guest)
  }

  const turnRoom = turner(servers, room)
  for (let second = 0; second < length; second++) {
    for (const guest of guests) await guest.suffer(second)
    if (second % round === quietFrom) guests.forEach((guest) => guest.planComparison())
    await pass(1000)
    if (clock.now - room.table.startedAt > longestGame * 1000) cutShort(room)
    // In the other rooms only people do so, with their phones.
    if (seed % 2) turnRoom(second)
    for (const guest of guests) await guest.live(second % round >= quietFrom)
  }
  for (const { person } of guests) await person.phone.end()
  return { findings: diary.findings, seconds: length, phases: guests[0].rules.phases }
}
