/*
 * Plays games through the lobby's API calls on a simulated clock, to check the rights of
 * storyteller and players and the robot that stands in. openRoom() builds a lobby with one room;
 * its person() adds a real player, and passEach() moves game time. Real time is kept apart in
 * time.wall, so a test can make somebody absent by raising that alone.
 */
import { expect, it } from 'vitest'
import {
  hostSeat,
  StorytellerPhase as Phase,
  type StorytellerStatus,
  type TalkItem,
} from '../../../src/records'
import { createPlayer } from '../../accounts'
import { testLobby } from '../testLobby'
import { storyteller } from '.'
import { Role } from './roles'
import type { StorytellerGame } from './storytellerGame'

const path = 'api/v1/ostravelgame'

const openRoom = (seed: number, options = storyteller.rooms![0]) => {
  const stage = testLobby(seed, [storyteller])
  const room = stage.lobby.open({ ...options, zType: 2 })
  const person = (seat?: number) => {
    const player = createPlayer()
    stage.lobby.enter(player, room, seat === undefined ? 'join' : 'spectate')
    if (seat !== undefined) room.sitDown(player, seat)
    const ask = <Reply>(name: string, params: object = {}) =>
      stage.call<Reply>(player, name, { gId: room.table.gId, ...params })
    // The default is read at each call: once a game is over the table has a new gId, so tests pass
    // the old one to see the finished game.
    const status = (gameId = room.table.gId) =>
      stage.call<StorytellerStatus>(player, `${path}/status`, { gameId })
    return { player, ask, status }
  }
  const passEach = (seconds: number) => {
    // Single seconds let checks made once per step, such as that for an absent storyteller, run
    // all along the way.
    for (let i = 0; i < seconds; i++) stage.pass(1)
  }
  return { ...stage, room, person, passEach }
}

it('a real player leads a game as storyteller from start to end', () => {
  const { room, person, passEach, call, pushes, time } = openRoom(1)
  const teller = person(hostSeat)
  const guest = person()
  const { gId } = room.table
  guest.ask('g/submitaction', { actionType: 'ready' })
  teller.ask('g/submitaction', { actionType: 'ostravelstart' })
  expect(teller.status().game).toMatchObject({ status: Phase.roleBoard, round: 0 })
  const board = [10, 11, 12, 6, 7, 8, 2, 1]
  const save = (roleConfig: readonly number[], drunkardShowRoleId: number) =>
    teller.ask('z/changeostravelroomrole', {
      roleConfig: JSON.stringify(roleConfig),
      drunkardShowRoleId,
    })
  // The first board is one role short of eight, the second lets the drunk see role 10, which is
  // already on the board, and -1 is no role at all.
  expect([save(board.slice(1), 13), save(board, 10), save(board, -1)]).toEqual([500, 500, 500])
  save(board, 13)
  const roles = teller.status().userList.user.map(({ userGame }) => userGame?.selfRole)
  expect(roles.slice(0, 8).sort()).toEqual([...board].sort())
  const drunk = roles.indexOf(Role.drunk)
  expect(teller.status().userList.user[drunk].userGame?.showRole).toBe(13)
  passEach(20)
  expect(teller.status().game).toMatchObject({ status: Phase.night, round: 1 })
  const talks = teller.ask<{ unread_num: number; receiver_id: number }[]>('api/v1/talk/gamelist')
  expect(talks).toHaveLength(8)
  expect(talks.some(({ unread_num }) => unread_num)).toBe(true)

  // Before dawn, only the storyteller and the victim know of a death.
  const victim = 2
  teller.ask('g/ostravelsetdie', { ySeqId: victim, type: 1 })
  const isDead = ({ status }: typeof teller) => status(gId).userList.user[victim].userGame?.isDie
  expect([isDead(teller), isDead(guest)]).toEqual([1, 0])
  expect(guest.ask('g/ostraveldnswitch')).toBe(500)
  teller.ask('g/ostraveldnswitch')
  expect([isDead(guest), guest.status().game.round]).toEqual([1, 2])

  teller.ask('g/ostravellaunchvote', { ySeqId: 0 })
  guest.ask('g/submitaction', { actionType: 'ostravelvote', vote: 1, ySeqId: '' })
  // A vote lasts at most 18 seconds, so it ends here even if some players never vote.
  passEach(18)
  expect(guest.status().game).toMatchObject({ status: Phase.discussion, round: 2 })
  expect(guest.ask(`${path}/votedata`)).toMatchObject([
    { round: 2, roundTitle: '第1天', voteData: [{ beVoteSeqId: 0 }] },
  ])
  teller.ask('g/ostravelover', { type: 2 })
  expect(guest.status(gId)).toMatchObject({ game: { status: Phase.over }, nextGId: room.table.gId })
  // Result 2 is a win of the good camp. The experience is twice the number of seats: 2 × 8 = 16.
  expect(call(guest.player, `${path}/overdata`, { gameId: gId })).toMatchObject({
    gameResult: 2,
    addExperience: 16,
    niceUser: { userNum: 6 },
    badUser: { userNum: 2 },
  })

  // The storyteller's app still polls the finished game, so the room keeps the storyteller's seat.
  for (let i = 0; i < 20; i++) {
    // Adds up to 200 seconds of real time, well past the robot's limit of 60, but only 20 seconds
    // of game time.
    time.wall += 10_000
    teller.status(gId)
    passEach(1)
  }
  expect(room.host).toBe(teller.player)
  const told = pushes.filter(({ frame }) => frame.event === 'OstravelGameStatusResponse')
  expect(told.map(({ frame }) => (frame.content as StorytellerStatus).game.status)).not.toContain(
    Phase.over,
  )
})

it('only the members of a private chat can read and write in it', () => {
  const { person, room, passEach } = openRoom(3)
  const [teller, guest, other] = [person(hostSeat), person(), person()]
  for (const { ask } of [guest, other]) ask('g/submitaction', { actionType: 'ready' })
  teller.ask('g/submitaction', { actionType: 'ostravelstart' })
  // The board phase lasts 300 seconds and then deals random roles, which would overwrite any set
  // earlier.
  passEach(300)
  const { town } = room.table.game as StorytellerGame
  const setRole = (seat: number, role: number) =>
    Object.assign(town.person(seat), { role, shown: role })
  setRole(7, Role.cook)
  setRole(8, Role.poisoner)
  const talk = ({ player }: typeof teller) => ({
    talk_type: 1,
    receiver_id: player.record.userBase.tolvaneId,
  })
  const camp = { talk_type: 2, receiver_id: room.table.gId }
  const say = ({ ask }: typeof teller, to: object) =>
    ask('api/v1/talk/message/gametext', { ...to, text: '你是好人吗' })
  const unread = ({ ask }: typeof teller) =>
    ask<TalkItem[]>('api/v1/talk/gamelist').map(({ unread_num }) => unread_num)

  expect([say(guest, talk(other)), say(guest, camp), say(teller, camp)]).toEqual([500, 500, 500])
  expect([say(teller, talk(guest)), say(other, camp)]).toEqual([undefined, undefined])
  // One chat with one message: the other player's message to the evil camp leaves no trace in the
  // guest's list.
  expect(unread(guest)).toEqual([1])
  expect(guest.ask('api/v1/records/gamerecords', talk(teller))).toMatchObject({
    rows: [{ content: '你是好人吗', user_id: talk(teller).receiver_id }],
  })
  guest.ask('api/v1/talk/game/unread/clear', talk(teller))
  expect(unread(guest)).toEqual([0])
  expect(guest.ask('api/v1/records/gamerecords', camp)).toBe(500)
  expect(other.ask('g/ostravelgetspycontent')).toBe(500)
})

it.each([1, 2, 3])('a robot storyteller leads game %i to its end', (seed) => {
  const { room, person, passEach, call } = openRoom(seed, storyteller.rooms![1])
  const { ask, status, player } = person()
  const { gId } = room.table
  ask('g/submitaction', { actionType: 'ready' })
  // Nobody sends a start here. The robot ends the board phase 5 seconds after it begins, so a much
  // longer wait would miss it.
  passEach(8)
  expect(status().game.status).toBe(Phase.roleBoard)
  let seconds = 0
  // A new gId shows that the game is over. The limit of 3600 makes a game that hangs fail instead
  // of looping forever.
  while (room.table.gId === gId && seconds++ < 3600) passEach(1)
  expect(room.table.gId).not.toBe(gId)
  expect(call(player, `${path}/overdata`, { gameId: gId })).toMatchObject({
    gameResult: expect.toBeOneOf([1, 2]),
  })
})

it('a robot takes over from an offline storyteller, and stops when the storyteller is back', () => {
  const { room, person, passEach, time } = openRoom(2)
  const teller = person(hostSeat)
  teller.ask('g/submitaction', { actionType: 'ostravelstart' })
  const game = room.table.game as StorytellerGame
  passEach(50)
  // A leading robot would have ended this phase after 5 seconds.
  expect(game.phase).toBe(Phase.roleBoard)
  time.wall += 61_000
  passEach(100)
  expect(game.round).toBeGreaterThan(1)
  // The poll counts as a sign of life, so the robot stops at the next step.
  teller.status()
  const { round, phase } = game
  passEach(200)
  // Nights and discussions have no time limit and wait for the storyteller; a vote still ends by
  // itself, in a discussion.
  expect([game.round, game.phase]).toEqual([round, phase === Phase.vote ? Phase.discussion : phase])
})

it('players with an open WebSocket keep their seats, and a storyteller the lead', () => {
  const { room, person, passEach, time, connected } = openRoom(2)
  const [teller, guest] = [person(hostSeat), person()]
  for (const { player } of [teller, guest]) connected.add(player)
  // No request arrives in this time; the open connection alone counts as presence.
  time.wall += 130_000
  passEach(1)
  expect(room.table.sitterOf(guest.player)).toBeDefined()
  guest.ask('g/submitaction', { actionType: 'ready' })
  teller.ask('g/submitaction', { actionType: 'ostravelstart' })
  time.wall += 130_000
  // Stays under the 300 seconds of the board phase, so a change of phase could come only from the
  // robot.
  passEach(100)
  expect((room.table.game as StorytellerGame).phase).toBe(Phase.roleBoard)
})
