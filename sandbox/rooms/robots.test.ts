/*
 * Checks how robots fill a waiting room, make way for people, start games as hosts and leave
 * again. The tests share a stage with one room where a robot may join every two seconds. They let
 * simulated time pass, act as players through requests, and then look at the seats. Presence
 * depends on a separate wall clock, which one test moves by hand.
 */
import { expect, it } from 'vitest'
import { TeamVotePhase, type TeamVoteStatus } from '../../src/records'
import { createPlayer } from '../accounts'
import type { Player } from '../world'
import { testLobby } from './testLobby'

const roomWithRobots = () => {
  const stage = testLobby()
  const room = stage.lobby.open({ robotsEvery: 2000 })
  const person = () => {
    const player = createPlayer()
    stage.lobby.enter(player, room, 'join')
    return player
  }
  // Robots adds at most one robot per step however late the step is, so time passes in single
  // seconds.
  const passEach = (seconds: number) => {
    for (let i = 0; i < seconds; i++) stage.pass(1)
  }
  // Gives true for a robot, false for a person and undefined for an empty seat. Filtering by
  // !isBot therefore counts empty seats too.
  const seated = () => room.table.seats.slice(0, 10).map((sitter) => sitter?.player.isBot)
  const act = (player: Player, actionType: string) =>
    stage.act(player, actionType, { gId: room.table.gId })
  return { ...stage, room, person, passEach, seated, act }
}

it('robots join a real player, and leave for other players or if the room gets smaller', () => {
  const { room, person, passEach, seated, act, call } = roomWithRobots()
  passEach(10)
  expect(room.table.sitters).toHaveLength(0)
  const host = person()
  passEach(5)
  expect(room.table.sitters).toHaveLength(3)
  passEach(30)
  expect(seated()).toEqual([false, ...Array<boolean>(9).fill(true)])
  person()
  expect(seated().filter((isBot) => !isBot)).toHaveLength(2)
  const roleConfig = JSON.stringify({ max: 6, roleData: {} })
  call(host, 'z/changeroomrole', { zId: room.zId, roleConfig })
  // Compares with false because the seats beyond the new limit of six are undefined.
  expect([room.table.sitters.length, seated().filter((isBot) => isBot === false).length]).toEqual([
    6, 2,
  ])
  act(room.table.sitters[1].player, 'ready')
  expect(act(host, 'start')).toBe(200)
})

it('robots leave a seat free for a spectator', () => {
  const { person, passEach, seated, room, lobby } = roomWithRobots()
  person()
  passEach(30)
  const watcher = createPlayer()
  lobby.enter(watcher, room, 'spectate')
  passEach(10)
  const free = seated().indexOf(undefined)
  room.sitDown(watcher, free)
  // The two are the host and the former watcher; another empty seat would raise the count.
  expect(seated().filter((isBot) => !isBot)).toHaveLength(2)
})

it('the seat of a player who gets up stays free for a while, even in the smallest room', () => {
  const { room, person, passEach, seated, act, call } = roomWithRobots()
  const [host, watcher] = [person(), person()]
  const roleConfig = JSON.stringify({ max: 5, roleData: {} })
  call(host, 'z/changeroomrole', { zId: room.zId, roleConfig })
  passEach(20)
  expect(room.emptySeat()).toBeUndefined()
  act(watcher, 'spectatetree')
  // One second short of the 15 that the seat stays reserved.
  passEach(14)
  expect(seated()[1]).toBeUndefined()
  // At 20 seconds the reservation has ended, and the two-second pause before a robot joins has
  // passed as well.
  passEach(6)
  expect(seated()[1]).toBe(true)
})

it('a robot host starts the game soon after all players are ready', () => {
  const { room, person, passEach, call, act } = roomWithRobots()
  const player = person()
  passEach(5)
  const robot = room.table.sitters[1].player
  const about = { gId: room.table.gId, yUId: robot.record.userBase.tolvaneId }
  call(player, 'g/submitaction', { ...about, actionType: 'changehost' })
  passEach(3)
  expect(room.host).toBe(robot)
  act(player, 'ready')
  // Longer than the five seconds that a robot host waits when people are seated.
  passEach(7)
  expect(room.table.isRunning).toBe(true)
})

it('robots play on while a real player watches, and leave the room afterwards', () => {
  const { room, person, passEach, act, call, time } = roomWithRobots()
  const player = person()
  passEach(12)
  act(player, 'spectatetree')
  expect(room.table.sitters).toHaveLength(5)
  // With only robots seated, the host waits 20 seconds.
  passEach(21)
  expect(room.table.isRunning).toBe(true)
  const { gId } = room.table
  while (room.table.gId === gId) {
    time.wall += 1000
    // The request keeps the viewer online; after 15 seconds of wall time without one, the room
    // would count as deserted.
    call<TeamVoteStatus>(player, 'api/v1/game/status', { gameId: gId })
    passEach(5)
  }
  expect(room.tableOf(gId)?.phase).toBe(TeamVotePhase.over)
  expect(room.table.sitters).toHaveLength(5)
  act(player, 'spectate')
  act(player, 'spectateout')
  // Just past the 15 seconds after which a silent spectator, also of the finished game, counts as
  // gone.
  time.wall += 16_000
  passEach(1)
  expect(room.table.sitters).toHaveLength(0)
})
