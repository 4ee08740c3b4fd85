import type { Move } from '../../sandbox/rooms/kind'
import { hostSeat } from '../../src/records'
import type { Programs } from './bundle'
import { chanceFrom } from './chance'
import { Clock } from './clock'
import { DeliveryCheck } from './deliveryCheck'
import { type GameOptions, type Report, startTime } from './game'
import { names } from './habits'
import { Participant } from './participant'
import type { Player, Room, RunContext } from './person'
import { type GroupRoomTypeName, groupRoomTypes, type RoomType, roomTypeOf } from './roomTypes'
import { RunLog } from './runLog'
import { setStrictSwitches, type Servers, startServers } from './server'

const runSeconds = 300
/**
 * Length of a cycle, in seconds. In each cycle, the players in the room tap for
 * `quietAfterSeconds`. Then they stop, so that each phone can be compared with a new phone.
 */
const cycleSeconds = 30
const quietAfterSeconds = 18
/** Limit for the length of a game, in seconds: there must be time for a second game. */
const maxGameSeconds = 80
const hour = 3600_000

/**
 * Ends the game at once: by a move of the storyteller or, in rooms without one, by telling the game
 * that an hour has passed.
 */
const endGame = ({ table: { game }, kind, services }: Room) => {
  if (!kind.hasStoryteller) return game?.step(services.now() + hour)
  game?.skipPhase()
  game?.play(hostSeat, { do: 'over', result: 1 } as Move)
}

/** New types for each room type: after a game, the host changes to the first, then the second. */
const nextTypes: { readonly [Name in GroupRoomTypeName]?: readonly GroupRoomTypeName[] } = {
  team: ['cards', 'auto'],
  lancelot: ['cards', 'team'],
  auto: ['cards', 'team'],
  cards: ['auto', 'cards'],
}
/** Seconds after a game at which the host changes the room type, while others read the result. */
const typeChangeTimes = [4, 7]

/** Returns a function that applies `nextTypes` after each game. Call it every second. */
const typeChanger = ({ lobby }: Servers, room: Room) => {
  let { table } = room
  let changedAt = 0
  let types: readonly GroupRoomTypeName[] = []
  return (second: number) => {
    if (room.table !== table) {
      ;({ table } = room)
      changedAt = second
      types = nextTypes[roomTypeOf(room)] ?? []
    }
    const name = types[typeChangeTimes.indexOf(second - changedAt)]
    const { host } = room
    if (name && host && !host.isBot && !table.isRunning)
      room.changeKind(host, lobby.kindOf(groupRoomTypes[name]))
  }
}

/** Lets a player enter the room, as its storyteller or party host if that seat is free. */
const enterRoom = ({ lobby }: Servers, room: Room, player: Player) => {
  const isStoryteller = !!room.kind.hasStoryteller && !room.host
  lobby.enter(player, room, isStoryteller || room.table.isRunning ? 'spectate' : 'join')
  if (isStoryteller) room.sitDown(player, hostSeat)
}

/** Simulates two to four real players, and robots, in one room for five minutes. */
export const playTogether = async (
  programs: Programs,
  seed: number,
  { sendsTexts, print }: GameOptions = {},
): Promise<Report> => {
  const typeNames = Object.keys(groupRoomTypes) as GroupRoomTypeName[]
  const { zType, gameType, pageSuffix, options }: RoomType =
    groupRoomTypes[typeNames[seed % typeNames.length]]
  const clock = new Clock(startTime)
  const runLog = new RunLog(clock, print)
  const servers = startServers(programs.servers, clock, chanceFrom(seed))
  runLog.note(`server switches: ${setStrictSwitches(servers, seed).join(', ') || 'none'}`)
  const room = servers.lobby.open({
    zType,
    gameType,
    robotsEvery: 2000,
    isPermanent: true,
    ...options,
  })
  const otherRoom = servers.lobby.open({ isPermanent: true })
  const context: RunContext = { programs, clock, servers, room, pageSuffix, sendsTexts }

  const participants: Participant[] = []
  const deliveryCheck = new DeliveryCheck(room, participants)
  const pass = async (ms: number) => {
    await clock.pass(ms)
    deliveryCheck.expectNewMessages()
  }
  /** Lets time pass during a comparison, and checks on all phones that nothing is shown twice. */
  const passAndCheck = async (ms: number) => {
    await pass(ms)
    for (const { rules, person } of participants) rules.checkRepeats(person.phone)
  }
  const count = 2 + (Math.floor(seed / typeNames.length) % 3)
  for (const [index, name] of names.slice(0, count).entries()) {
    const participant = new Participant({
      context,
      otherRoom,
      runLog,
      name,
      seed: seed * 4 + index,
      pass: passAndCheck,
    })
    enterRoom(servers, room, participant.person.player)
    await participant.person.open()
    participants.push(participant)
  }

  const changeType = typeChanger(servers, room)
  for (let second = 0; second < runSeconds; second++) {
    for (const participant of participants) await participant.updateTroubles(second)
    if (second % cycleSeconds === quietAfterSeconds)
      participants.forEach((participant) => participant.planComparison())
    await pass(1000)
    if (clock.now - room.table.startedAt > maxGameSeconds * 1000) endGame(room)
    // With an odd seed, the room type changes after each game; otherwise only by the host's taps.
    if (seed % 2) changeType(second)
    for (const participant of participants)
      await participant.checkAndAct(second % cycleSeconds >= quietAfterSeconds)
  }
  for (const { person } of participants) await person.phone.end()
  return { findings: runLog.findings, seconds: runSeconds, phases: participants[0].rules.phases }
}
