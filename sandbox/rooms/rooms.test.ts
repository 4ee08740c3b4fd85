/*
 * Checks what rooms do regardless of the game played in them. A tiny game with its own paths,
 * moves and result runs from the first seat to the final push, which shows that a room relies only
 * on what its kind provides. Further tests cover matching between rooms and the robots that fill
 * seats, make way for people and leave again.
 */
import { describe, expect, it } from 'vitest'
import { type StorytellerStatus, TeamVotePhase, type TeamVoteStatus } from '../../src/records'
import { createPlayer } from '../accounts'
import type { Player } from '../world'
import { type GameHost, type RoomGame, type RoomKind, storytellerSeat } from './kind'
import { testLobby } from './testLobby'

/** A guess at the storyteller's coin: the smallest game that a kind can bring. */
class CoinGame implements RoomGame {
  /**
   * 2000 while the game runs and 3000 when it is over. The room reads the end from `isOver`, and
   * players see the number as the status of the game.
   */
  phase = 2000
  private guess = 0
  constructor(private readonly host: GameHost) {}
  get isOver() {
    return this.phase === 3000
  }
  /**
   * Time changes nothing here: the game ends only by a guess or a skipped phase.
   */
  step() {}
  skipPhase() {
    this.phase = 3000
  }
  play(seat: number, { side }: { readonly do: string; readonly side: number }) {
    this.guess = side
    this.host.post(11, 'guessed', { details: { publicSeqId: seat } })
    this.skipPhase()
  }
  stateFor() {
    // `game` holds what is the same for everyone, and `ofSeat` adds fields to a single seat: seat
    // 0 gets `showRole` 1, as the test below expects.
    return { game: { round: this.guess }, ofSeat: (seat: number) => ({ showRole: seat + 1 }) }
  }
  resultFor() {
    return { gameResult: this.guess, addExperience: 3 }
  }
  scoreOf(seat: number) {
    // Without a score, the room doesn't count the game for that player. So the totals at the end
    // of the test are 1 for the player and 0 for the storyteller.
    return seat === storytellerSeat ? undefined : { isWin: true, experience: 3 }
  }
}

/**
 * The keys of `moves` join a path and an action type. Each entry turns the parameters of a request
 * into the object that `play` receives, with `side` as a number.
 */
const coins: RoomKind = {
  zType: 7,
  gameType: 1,
  name: () => 'coins',
  seats: 2,
  hasStoryteller: true,
  fewest: 1,
  statusPath: 'api/v1/coin/status',
  resultPath: 'api/v1/coin/overdata',
  resultEvent: 'CoinOver',
  moves: { 'g/submitaction guess': ({ side }) => ({ do: 'guess', side: Number(side) }) },
  calls: { 'g/coin': (_call, { table }) => ({ coinOf: table.gId }) },
  newGame: (host) => new CoinGame(host),
}

it('plays whatever game a kind brings, hosted from the storyteller seat', () => {
  const { room, act, call, pushes } = testLobby(1, [coins])
  const [teller, player] = [createPlayer(), createPlayer()]
  const { gId } = room.table
  act(player, 'join')
  act(player, 'ready')
  // The player is ready but isn't the host: in this kind, only the person on the storyteller's
  // seat is, and that seat is still empty.
  expect(act(player, 'start')).toBe(500)
  act(teller, 'spectate')
  // A seat must be a whole number. The storyteller's seat is accepted although it lies outside the
  // two seats of this kind.
  expect(act(teller, 'spectatesit', { seqId: '1.5' })).toBe(500)
  expect(act(teller, 'spectatesit', { seqId: storytellerSeat })).toBe(200)
  // The kind's own calls already work before the game starts.
  expect(call(player, 'g/coin', { gId })).toEqual({ coinOf: gId })
  expect(act(teller, 'ostravelstart')).toBe(200)
  const status = call<StorytellerStatus>(player, 'api/v1/coin/status', { gameId: gId })
  expect(status).toMatchObject({
    zroom: { num: 1, hostUserId: teller.record.userBase.tolvaneId },
    game: { status: 2000, round: 0 },
    storyPlayer: { isHost: 1, userGame: { seqId: storytellerSeat } },
    user: { userGame: { seqId: 0, showRole: 1 } },
  })
  expect(status.userList.user).toHaveLength(2)

  act(player, 'guess', { gId, side: 1 })
  expect(call(player, 'api/v1/coin/status', { gameId: gId })).toMatchObject({
    nextGId: room.table.gId,
    game: { status: 3000, round: 1 },
    msgList: { msg: [{ content: 'guessed', publicSeqId: 0 }] },
  })
  const result = { gameResult: 1, user: { isSelf: 1, userGame: { gId } } }
  // One push for each person, the storyteller included, although that seat gets no score.
  expect(pushes.map(({ player, frame }) => [player, frame])).toEqual([
    [player, { event: 'CoinOver', content: expect.objectContaining({ gameResult: 1 }) }],
    [teller, { event: 'CoinOver', content: expect.objectContaining({ gameResult: 1 }) }],
  ])
  expect(call(teller, 'api/v1/coin/overdata', { gameId: gId })).toMatchObject(result)
  expect([player, teller].map(({ record }) => record.userOutcome.totalNum)).toEqual([1, 0])
})

it('matches and pools only rooms of the same kind', () => {
  const { lobby, call, room } = testLobby()
  const [player, ...others] = Array.from({ length: 4 }, () => createPlayer())
  const lancelot = lobby.open({ zType: 1, gameType: 1 })
  lobby.enter(others[0], lancelot, 'join')
  lobby.enter(others[1], lancelot, 'join')
  lobby.enter(player, room, 'spectate')
  const match = () => call(player, 'z/zroomaction', { actionType: 'fast', gameType: 1 })
  const offer = () => {
    call(player, 'g/parcel', { type: 1 })
    return call(player, 'api/v1/game/status', { gameId: room.table.gId })
  }
  // Two people wait in the other room, but it is of another kind. As soon as a room of the same
  // kind has a single player, it is both matched and offered.
  expect(match()).not.toMatchObject({ zroom: { zId: lancelot.zId } })
  expect(offer()).toMatchObject({ parcelInfo: { haveMatchRoom: 0 } })
  const flagship = lobby.open()
  lobby.enter(others[2], flagship, 'join')
  expect(match()).toMatchObject({ zroom: { zId: flagship.zId } })
  expect(offer()).toMatchObject({ parcelInfo: { haveMatchRoom: 1, zRoomId: flagship.zId } })
})

describe('robots', () => {
  const roomWithRobots = () => {
    const stage = testLobby()
    const room = stage.lobby.open({ robotsEvery: 2000 })
    const person = () => {
      const player = createPlayer()
      stage.lobby.enter(player, room, 'join')
      return player
    }
    const passEach = (seconds: number) => {
      for (let i = 0; i < seconds; i++) stage.pass(1)
    }
    // True stands for a robot, false for a person and undefined for an empty seat.
    const seated = () => room.table.seats.slice(0, 10).map((sitter) => sitter?.player.isBot)
    const act = (player: Player, actionType: string) =>
      stage.act(player, actionType, { gId: room.table.gId })
    return { ...stage, room, person, passEach, seated, act }
  }

  it('follow a person, make way for others and for a smaller room', () => {
    const { room, person, passEach, seated, act, call } = roomWithRobots()
    passEach(10)
    expect(room.table.sitters).toHaveLength(0)
    const host = person()
    passEach(5)
    expect(room.table.sitters).toHaveLength(3)
    passEach(30)
    expect(seated()).toEqual([false, ...Array<boolean>(9).fill(true)])
    person()
    // Empty seats would count here as well, so 2 also proves that the newcomer replaced a robot
    // and no seat was left free.
    expect(seated().filter((isBot) => !isBot)).toHaveLength(2)
    const roleConfig = JSON.stringify({ max: 6, roleData: {} })
    call(host, 'z/changeroomrole', { zId: room.zId, roleConfig })
    // Seats beyond the sixth are undefined now, hence the strict comparison with false. Only the
    // two people count against the new limit; robots without a free seat are dropped.
    expect([room.table.sitters.length, seated().filter((isBot) => isBot === false).length]).toEqual(
      [6, 2],
    )
    // Robots are ready from the moment they sit down, and the host needn't be, so only the second
    // person is missing.
    act(room.table.sitters[1].player, 'ready')
    expect(act(host, 'start')).toBe(200)
  })

  it('play on for a person who only watches, and go home after him', () => {
    const { room, person, passEach, act, call, time } = roomWithRobots()
    const player = person()
    passEach(12)
    act(player, 'spectatetree')
    // Five robots are enough for a game. With no person seated, one of them becomes host and
    // starts it.
    expect(room.table.sitters).toHaveLength(5)
    passEach(21)
    expect(room.table.isRunning).toBe(true)
    const { gId } = room.table
    while (room.table.gId === gId) {
      time.wall += 1000
      // The regular poll shows that the spectator is still there, while the robots play on.
      call<TeamVoteStatus>(player, 'api/v1/game/status', { gameId: gId })
      passEach(5)
    }
    expect(room.tableOf(gId)?.phase).toBe(TeamVotePhase.over)
    expect(room.table.sitters).toHaveLength(5)
    // Spectators aren't carried over to the next table as players are, so he enters it before he
    // leaves it.
    act(player, 'spectate')
    act(player, 'spectateout')
    time.wall += 16_000
    passEach(1)
    expect(room.table.sitters).toHaveLength(0)
  })
})
