/*
 * Tests how a room type plugs into the shared room code. An invented coin game with tiny,
 * predictable answers stands in for a real one, so each value in a reply can be traced to the hook
 * that supplied it. The other tests cover changing a room's type, matching players with rooms, and
 * the numbers of the permanent rooms.
 */
import { expect, it } from 'vitest'
import { hostSeat, type StorytellerStatus } from '../../src/records'
import { createPlayer } from '../accounts'
import type { Player } from '../world'
import type { GameHost, RoomGame, RoomKind } from './kind'
import { roomKinds } from './kinds'
import { teamVote } from './teamVote'
import { testLobby } from './testLobby'

/** A minimal game: a player guesses which side of a coin the storyteller sees. */
class CoinGame implements RoomGame {
  phase = 2000
  private guess = 0
  constructor(private readonly host: GameHost) {}
  get isOver() {
    return this.phase === 3000
  }
  step() {}
  /**
   * This is the only way the game ends, since `step` does nothing; `play` uses it too.
   */
  skipPhase() {
    this.phase = 3000
  }
  play(seat: number, { side }: { readonly do: string; readonly side: number }) {
    this.guess = side
    this.host.post(11, 'guessed', { details: { publicSeqId: seat } })
    this.skipPhase()
  }
  stateFor() {
    // The role is the seat plus one, so the player on seat 0 must see `showRole: 1` in the status
    // below.
    return { game: { round: this.guess }, ofSeat: (seat: number) => ({ showRole: seat + 1 }) }
  }
  resultFor() {
    return { gameResult: this.guess, addExperience: 3 }
  }
  scoreOf(seat: number) {
    // Undefined keeps the storyteller out of the statistics, which the last assertion of the first
    // test checks with a total of 0.
    return seat === hostSeat ? undefined : { isWin: true, experience: 3 }
  }
}

const coins: RoomKind = {
  zType: 7,
  gameType: 1,
  name: () => 'coins',
  seats: 2,
  hasStoryteller: true,
  minPlayers: 1,
  canMinimise: true,
  statusPath: 'api/v1/coin/status',
  resultPath: 'api/v1/coin/overdata',
  resultEvent: 'OstravelGameOverResponse',
  moves: { 'g/submitaction guess': ({ side }) => ({ do: 'guess', side: Number(side) }) },
  calls: { 'z/showbulletin': (_call, { table }) => ({ bulletin: `coin ${table.gId}` }) },
  // `coinNum` is the number of rooms, so a reply of 1 shows that the handler was built with this
  // very lobby.
  routes: (lobby) => ({ 'u/wallet': () => ({ coinNum: lobby.rooms.size, haveRecharge: 0 }) }),
  newGame: (host) => new CoinGame(host),
  beforeGame: () => ({ beside: { hotPoint: 7 } }),
}

it("a room plays the game of its type, hosted from the storyteller's seat", () => {
  const { lobby, room, act, call, pushes } = testLobby(1, [coins])
  const [teller, player] = [createPlayer(), createPlayer()]
  const { gId } = room.table
  act(player, 'join')
  act(player, 'ready')
  // The player is ready but can't start the game; the storyteller does so further down with
  // `ostravelstart`.
  expect(act(player, 'start')).toBe(500)
  act(teller, 'spectate')
  // A fractional seat number is refused, and the teller remains free to take the storyteller's
  // seat afterwards.
  expect(act(teller, 'spectatesit', { seqId: '1.5' })).toBe(500)
  expect(act(teller, 'spectatesit', { seqId: hostSeat })).toBe(200)
  expect(call(player, 'z/showbulletin', { gId })).toEqual({ bulletin: `coin ${gId}` })
  expect(lobby.ownPlaceOf(player)?.room).toBe(room)
  expect(call(player, 'u/wallet')).toMatchObject({ coinNum: 1 })
  // No game runs yet, so `hotPoint` can only come from `beforeGame`.
  expect(call(player, 'api/v1/coin/status', { gameId: gId })).toMatchObject({ hotPoint: 7 })
  expect(act(teller, 'ostravelstart')).toBe(200)
  const status = call<StorytellerStatus>(player, 'api/v1/coin/status', { gameId: gId })
  expect(status).toMatchObject({
    zroom: { num: 1, hostUserId: teller.record.userBase.tolvaneId },
    game: { status: 2000, round: 0 },
    storyPlayer: { isHost: 1, userGame: { seqId: hostSeat } },
    user: { userGame: { seqId: 0, showRole: 1 } },
  })
  expect(status.userList.user).toHaveLength(2)

  act(player, 'guess', { gId, side: 1 })
  // The old `gId` still answers with the final state, while `nextGId` already names the table of
  // the next game.
  expect(call(player, 'api/v1/coin/status', { gameId: gId })).toMatchObject({
    nextGId: room.table.gId,
    game: { status: 3000, round: 1 },
    msgList: { msg: [{ content: 'guessed', publicSeqId: 0 }] },
  })
  // The player hasn't joined the next game yet, but the room keeps the seat.
  expect(lobby.ownPlaceOf(player)?.room).toBe(room)
  // `toEqual` on the whole list also proves that nobody got a second push and that the player's
  // came before the teller's.
  expect(pushes.map(({ player, frame }) => [player, frame])).toEqual([
    [
      player,
      { event: 'OstravelGameOverResponse', content: expect.objectContaining({ gameResult: 1 }) },
    ],
    [
      teller,
      { event: 'OstravelGameOverResponse', content: expect.objectContaining({ gameResult: 1 }) },
    ],
  ])
  expect(call(teller, 'api/v1/coin/overdata', { gameId: gId })).toMatchObject({
    user: { isSelf: 1, userGame: { gId } },
  })
  expect([player, teller].map(({ record }) => record.userOutcome.totalNum)).toEqual([1, 0])
})

it('the host can change the type of a waiting room if it has enough seats', () => {
  const { room, act, call } = testLobby(1, [teamVote, { ...coins, hasStoryteller: false }])
  const [host, second, third] = Array.from({ length: 3 }, () => createPlayer())
  const { zId, table } = room
  const { gId } = table
  for (const player of [host, second, third]) act(player, 'join')
  const turn = (player: Player) => call(player, 'z/changeroomztype', { zId, ztype: 7 })
  // Three people don't fit on the two seats of the coin type. Once one has left, the third player
  // is still refused for not being the host, and then the host succeeds.
  expect(turn(host)).toBe(500)
  act(second, 'leave')
  expect(turn(third)).toBe(500)
  expect(turn(host)).toBeUndefined()
  // The table keeps its `gId` through the change, and the two remaining people fill seats 0 and 1.
  expect(call(third, 'api/v1/game/status', { gameId: gId })).toMatchObject({
    zroom: { gId, zType: 7, isFull: 1 },
    user: { userGame: { seqId: 1 } },
  })
})

it('players who look for a room get one of the same type', () => {
  const { lobby, call, room } = testLobby()
  const [player, ...others] = Array.from({ length: 4 }, () => createPlayer())
  // This room shares `gameType` 1 with the request but has another `zType`, so its two waiting
  // players must not make it a match.
  const lancelot = lobby.open({ zType: 1, gameType: 1 })
  lobby.enter(others[0], lancelot, 'join')
  lobby.enter(others[1], lancelot, 'join')
  lobby.enter(player, room, 'spectate')
  const match = () => call(player, 'z/zroomaction', { actionType: 'fast', gameType: 1 })
  // The parcel request comes first because the status read after it carries the answer in
  // `parcelInfo`.
  const offer = () => {
    call(player, 'g/parcel', { type: 1 })
    return call(player, 'api/v1/game/status', { gameId: room.table.gId })
  }
  expect(match()).not.toMatchObject({ zroom: { zId: lancelot.zId } })
  expect(offer()).toMatchObject({ parcelInfo: { haveMatchRoom: 0 } })
  const flagship = lobby.open()
  lobby.enter(others[2], flagship, 'join')
  expect(match()).toMatchObject({ zroom: { zId: flagship.zId } })
  expect(offer()).toMatchObject({ parcelInfo: { haveMatchRoom: 1, zRoomId: flagship.zId } })
})

it('all permanent rooms have different numbers', () => {
  const numbers = roomKinds.flatMap(({ rooms = [] }) => rooms.map(({ zId }) => zId))
  // Keeps the repeated numbers instead of a yes or no, so a failure names them: for 5, 6, 5 the
  // last has index 2 but is first found at 0. The lobby looks rooms up by this number.
  expect(numbers.filter((zId, index) => numbers.indexOf(zId) !== index)).toEqual([])
})
