/*
 * Plays games without a human storyteller in a simulated lobby and checks what the player, a
 * spectator and the robots can see and do. `start` seats one real player, fills up with robots and
 * starts the game; tests then move the clock until a phase begins. Requests go through the same
 * routes as those of phones, where a refusal shows up as 500. Some tests also read or change the
 * game object directly, to compare secrets with replies or to fix a role.
 */
import { expect, it, vi } from 'vitest'
import { AutoStorytellerPhase as Phase, type StorytellerStatus } from '../../../src/records'
import { createPlayer } from '../../accounts'
import { testLobby } from '../testLobby'
import { autoStoryteller } from '.'
import type { AutoGame } from './autoGame'
import { Role, roleIds, roleName } from './roles'
import { camp } from './talks'

/**
 * The player enters before the robots and so sits on seat 0, which the tests rely on. Eight robots
 * make nine people on seats 0 to 8. The seed makes a game repeatable.
 */
const start = (seed: number, robots = 8) => {
  const stage = testLobby(seed, [autoStoryteller])
  const { room, call } = stage
  const player = createPlayer()
  stage.lobby.enter(player, room, 'join')
  for (let i = 0; i < robots; i++) room.addBot()
  const { gId } = room.table
  const ask = <Reply>(name: string, params: object = {}) =>
    call<Reply>(player, name, { gId, ...params })
  const status = () => ask<StorytellerStatus>('g/ostravelstatus')
  const act = <Reply>(actionType: string, params: object = {}) =>
    ask<Reply>('g/submitaction', { actionType, ...params })
  act('start')
  // Moves the clock one second at a time instead of in one jump.
  const passEach = (seconds: number) => {
    for (let i = 0; i < seconds; i++) stage.pass(1)
  }
  const game = room.table.game as AutoGame
  // Returns at once if the phase is already there. After 600 seconds it gives up, and the
  // expectation fails with the phase that the game is stuck in.
  const passUntil = (phase: number) => {
    for (let i = 0; i < 600 && game.phase !== phase; i++) passEach(1)
    expect(game.phase).toBe(phase)
  }
  return { ...stage, game, player, gId, act, status, passEach, passUntil }
}

/**
 * Gives one number per seat, with 0 for a hidden role and for an empty seat.
 */
const rolesSeen = ({ userList }: StorytellerStatus) =>
  userList.user.map(({ userGame }) => userGame?.showRole ?? 0)
/**
 * Gives seat numbers: if only the second and third seats are dead, the result is [1, 2].
 */
const deathsSeen = ({ userList }: StorytellerStatus) =>
  userList.user.flatMap(({ userGame }, seat) => (userGame?.isDie ? [seat] : []))

it.each([1, 2, 3])('game %i ends, and nobody sees secret roles or deaths', (seed) => {
  const { room, player, gId, status, lobby, call, passEach, game } = start(seed)
  const spectator = createPlayer()
  lobby.enter(spectator, room, 'spectate')
  const watched = () => call<StorytellerStatus>(spectator, 'g/ostravelstatus', { gId })
  let seconds = 0
  // Ends when the room gets a new table. The limit of 7200 rounds, three seconds each, keeps a
  // game that never ends from hanging the test.
  while (room.table.gId === gId && seconds++ < 7200) {
    passEach(3)
    // Must come before the checks, because a finished game shows its roles to everybody.
    if (game.isOver) break
    const { town, isNight } = game
    const own = status()
    // A good player knows only the own role, an evil one also those of the evil team.
    const mates = town.isEvil(0) ? town.evil : []
    const mayKnow = (seat: number) => seat === 0 || mates.includes(seat)
    expect(rolesSeen(own)).toEqual(
      own.userList.user.map((_, seat) => (mayKnow(seat) ? (town.people.get(seat)?.shown ?? 0) : 0)),
    )
    expect(own.user.userGame?.selfRole).toBe(town.person(0).shown)
    expect(rolesSeen(watched())).toEqual(own.userList.user.map(() => 0))
    expect(deathsSeen(watched())).toEqual(
      town.seats.filter((seat) => {
        // A death at night stays secret until the night is over. Someone killed in the night of
        // round 2 is left out while `isNight` holds in round 2, and listed from then on.
        const { isDead, deathRound } = town.person(seat)
        return isDead && !(isNight && deathRound === town.round)
      }),
    )
  }
  // The finished game can still be asked for by its `gId`, while the room already has the table
  // for the next one.
  expect(status()).toMatchObject({ game: { status: Phase.over }, nextGId: room.table.gId })
  // Nine people play, so only the first nine seats have roles; empty seats would add zeros.
  expect(rolesSeen(watched()).slice(0, 9)).not.toContain(0)
  expect(call(player, 'api/v1/ostravelgame/autooverdata', { gameId: gId })).toMatchObject({
    gameResult: expect.toBeOneOf([1, 2]),
    addExperience: 18,
    niceUser: { userNum: 7 },
    badUser: { userNum: 2 },
  })
})

it.each([
  ['three minutes to choose the roles', true, 180],
  ['less time while offline', false, 40],
])('the host has %s', (_, polls, seconds) => {
  const { status, time, pass, game } = start(1)
  let passed = 0
  // Real time moves along with game time, since being online is judged by real time. Only the
  // polling host gives a sign of life each second; the other one counts as offline after a while
  // and gets the shorter limit.
  for (; game.phase === Phase.roleBoard; passed++) {
    time.wall += 1000
    pass(1)
    if (polls) status()
  }
  expect(passed).toBe(seconds)
})

it('a night action works once, and only for its role', () => {
  const { act, status, passUntil, game } = start(4)
  passUntil(Phase.roleDeal)
  // The deal is random, so the role is overwritten after it. Both fields are set because `shown`
  // is the role that the player believes in, and `role` the real one.
  Object.assign(game.town.person(0), { role: Role.diviner, shown: Role.diviner })
  const divine = (selectSeqIds: string) => act('ostraveldivinerselect', { selectSeqIds })
  expect(divine('1,2')).toBe(500)
  passUntil(Phase.firstInformation)
  // One seat, the same seat twice, and seat 11 in a game with seats 0 to 8 are all refused. They
  // don't use up the action, as the next call still works.
  expect([divine('1'), divine('1,1'), divine('1,11')]).toEqual([500, 500, 500])
  const answer = divine('1,2')
  expect(answer).toEqual({ result: expect.stringMatching(/^(没)?有恶魔$/) })
  // Repeating the same choice returns the stored answer, so a phone may send it twice; a different
  // choice is refused.
  expect([divine('1,2'), divine('2,3')]).toEqual([answer, 500])
  expect(act('ostravelmagicbook')).toBe(500)
  // Texts count seats from 1, so seats 1 and 2 appear as 2号 and 3号.
  expect(status().msgList.msg[0].content).toMatch('你选择了2号和3号')
})

it("all evil players get the spy's list of roles", () => {
  const { act, passUntil, game } = start(4)
  passUntil(Phase.roleDeal)
  Object.assign(game.town.person(0), { role: Role.spy, shown: Role.spy })
  passUntil(Phase.firstMagicBook)
  act('ostravelmagicbook')
  // Asking a second time must not add another line to the evil team's talk; the expectation below
  // allows just one.
  act('ostravelmagicbook')
  const lines = game.talks.rows(0, camp, 30).map(({ content }) => content)
  expect(lines).toEqual([expect.stringMatching(/^1号间谍.*，9号/)])
})

it('nominations are accepted as soon as phones allow them, which count whole seconds', () => {
  const { act, status, pass, passUntil } = start(5)
  // Shifts the clock off whole seconds, since rounding matters only then.
  pass(0.7)
  passUntil(Phase.freeTalk)
  // Does the phone's own sum with rounded times. If a phase began at 10.7 and its start were
  // reported as 10, the difference would reach 24 at 34.0, after just 23.3 seconds. The server has
  // to accept the nomination by then.
  const opens = () => {
    pass(0.1)
    const { serverTime, statusStartTime } = status().game
    return serverTime - statusStartTime! >= 24
  }
  // The body is empty because each check moves the clock by 0.1 seconds.
  while (!opens());
  expect(act('ostravelnomination', { ySeqId: 3 })).not.toBe(500)
})

it('speeches, nominations, defences and votes follow each other', () => {
  const { act, status, passUntil, passEach, game } = start(5)
  passUntil(Phase.speeches)
  while (game.speaker !== 0) passEach(1)
  expect(status().game.statusData.currentSpeakerSeqId).toBe('0')
  act('ostravelvover')
  expect(game.speaker).not.toBe(0)
  passUntil(Phase.freeTalk)
  // Nominations open some time after the talk begins, so the same call is refused here and works
  // 24 seconds later.
  expect(act('ostravelnomination', { ySeqId: 3 })).toBe(500)
  passEach(24)
  // Players can't nominate themselves, and the refused try doesn't cost them their nomination.
  expect(act('ostravelnomination', { ySeqId: 0 })).toBe(500)
  act('ostravelnomination', { ySeqId: 3 })
  expect(status().game).toMatchObject({
    status: Phase.nominatorSpeaks,
    statusData: { roundLastNominationData: { launchSeqId: '0', passiveSeqId: '3' } },
  })
  expect(status().user.userGame).toMatchObject({ initiateNomination: 1, isNominated: 0 })
  act('ostravelvover')
  passUntil(Phase.vote)
  act('ostravelvote', { vote: 1, ySeqId: 3 })
  expect(act('ostravelvote', { vote: 1, ySeqId: 3 })).toBe(500)
  passUntil(Phase.lastTalk)
  expect(status().game.statusData.roundPkData).toEqual(['3'])
  expect(act('ostravelnomination', { ySeqId: 4 })).toBe(500)
  expect(act('ostravelkillerskill', { ySeqId: 4 })).toBe(500)
})

it('a phone that slept until its room was closed learns that the player was removed', () => {
  const { lobby, call, time, pass } = testLobby(1, [autoStoryteller])
  const player = createPlayer()
  const room = lobby.open({ zType: 2, gameType: 2 })
  lobby.enter(player, room, 'join')
  // The player is silent for 200 seconds of real time, though only two seconds pass in the game.
  // The lobby gets a step after each sleep, and by the second one the room is closed.
  for (const sleep of [130_000, 70_000]) {
    time.wall += sleep
    pass(1)
  }
  expect(lobby.rooms.has(room.zId)).toBe(false)
  const { gId } = room.table
  expect(call(player, 'g/ostravelstatus', { gId })).toMatchObject({ bolKickOut: 1 })
  // The closed room is remembered only for people who were in it; a stranger gets an empty reply.
  expect(call(createPlayer(), 'g/ostravelstatus', { gId })).toEqual({})
})

it('robots vote for their own nominees', () => {
  const votes = [1, 2, 3, 4, 5, 6].map((seed) => {
    const { game, passUntil, passEach } = start(seed)
    passUntil(Phase.vote)
    // Read before the clock moves on, while the nomination of this vote is still the current one.
    const { by } = game.nomination!
    // Robots vote between 1 and 8 seconds after the phase begins, so 10 seconds cover them all.
    passEach(10)
    return game.ballot.last!.list.voteTrue.includes(by)
  })
  expect(votes).not.toContain(false)
})

it('good robots name their roles, evil ones claim a role that is not in the game', () => {
  const { game, passUntil } = start(5, 11)
  // The spy still lets the real method run, so the game goes on as usual while the texts are
  // recorded.
  const speak = vi.spyOn(game, 'speak')
  passUntil(Phase.freeTalk)
  const { town } = game
  // Makes sure that there are speeches to check, as the loop would pass without any.
  expect(speak.mock.calls.length).toBeGreaterThan(8)
  for (const [seat, text] of speak.mock.calls) {
    const claimed = roleIds.find((role) => text.startsWith(`我是${roleName(role)}，`))!
    if (town.isEvil(seat)) expect(town.board).not.toContain(claimed)
    else expect(claimed).toBe(town.person(seat).shown)
  }
})
