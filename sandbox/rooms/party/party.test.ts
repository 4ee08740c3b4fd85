/*
 * Tests parties through the calls that a client makes, on a lobby with simulated time. `newParty`
 * creates a party, seats its founder and returns helpers bound to that game. One test follows the
 * host's rights as they pass to a guest, the other follows robots, replies and popularity as time
 * passes.
 */
import { expect, it } from 'vitest'
import { hostSeat, type RoomReply, type StorytellerStatus } from '../../../src/records'
import { createPlayer } from '../../accounts'
import { gifts } from '../../gifts'
import type { Player } from '../../world'
import { testLobby } from '../testLobby'

const newParty = () => {
  const stage = testLobby()
  const host = createPlayer()
  const { zroom } = stage.call<RoomReply>(host, 'z/createamuse', {
    roomName: '深夜歌会',
    roomTag: '音乐',
  })
  const { gId, zId } = zroom
  const act = (player: Player, actionType: string, params = {}) =>
    stage.act(player, actionType, { gId, ...params })
  const status = (player: Player) =>
    stage.call<StorytellerStatus>(player, 'api/v1/ostravelgame/disstatus', { gameId: gId })
  // Creating a party seats nobody. The founder becomes host here, because `seatToJoin` gives the
  // host's seat to a player who joins while there is no host.
  act(host, 'ostraveljoin')
  const idOf = ({ record }: Player) => record.userBase.tolvaneId
  const ask = (player: Player, path: string, params = {}) =>
    stage.call(player, path, { gId, zId, ...params })
  return { ...stage, party: stage.lobby.byNumber(zId), host, act, ask, status, idOf }
}

it('only the host can mute and remove players, write the notice and hand over the role', () => {
  const { host, act, ask, status, idOf, pushes } = newParty()
  const [guest, listener] = [createPlayer(), createPlayer()]
  act(guest, 'spectate')
  act(listener, 'spectate')
  expect(act(guest, 'spectatesit', { seqId: 8 })).toBe(500)
  expect(act(guest, 'spectatesit', { seqId: 2 })).toBe(200)

  // Handing over comes last, since the caller loses the host's rights with it. Seat 2 is the
  // guest's, so the host mutes the very player who then takes over.
  const tools = (player: Player, other: Player) => [
    ask(player, 'g/ostravelsetspeak', { ySeqId: 2, type: 1 }),
    ask(player, 'z/bulletin', { bulletin: '今晚接歌' }),
    ask(player, 'g/ostravelchangehost', { yUId: idOf(other) }),
  ]
  expect(tools(guest, guest)).toEqual([500, 500, 500])
  // The guest's refused notice must not have reached the chat.
  expect(status(listener).msgList.msgNum).toBe(0)
  expect(tools(host, guest)).toEqual([undefined, undefined, undefined])
  // The notice is posted without a list of seats, so a spectator can read it, too.
  expect(status(listener).msgList.msg).toMatchObject([{ mType: 1, content: '今晚接歌' }])
  // Host and guest have swapped seats, and the new host is no longer muted.
  expect(status(guest).user).toMatchObject({
    isHost: 1,
    userGame: { seqId: hostSeat, canSpeak: 1 },
  })
  expect(status(host).user).toMatchObject({ isHost: 0, userGame: { seqId: 2 } })

  // The former host has lost the right to remove players.
  expect(act(host, 'kickout', { yUId: idOf(guest) })).toBe(500)
  // Empties the array in place, because the stage keeps adding to this same one. The checks below
  // then see only what the removal pushes.
  pushes.length = 0
  expect(act(guest, 'kickout', { yUId: idOf(host) })).toBe(200)
  const codes = pushes.map(({ player, frame }) => [player, frame.code])
  expect(codes).toContainEqual([host, 440])
  expect(codes).toContainEqual([listener, undefined])
  // The removed player gets 440 again when asking for the status, not only in the push.
  expect(status(host)).toBe(440)
})

it('robots join a new party and reply to messages; gifts make it more popular', () => {
  const { party, host, ask, status, pass } = newParty()
  const cold = status(host).hotPoint!
  for (let second = 0; second < 40; second++) pass(1)
  // The six include the host, so five robots have come.
  expect(party.table.players.length + party.watchers.size).toBe(6)
  expect(party.table.players.length).toBeGreaterThan(1)
  const lines = () => status(host).msgList.msg.length
  const before = lines()
  ask(host, 'g/ostravelspublic', { content: '大家好' })
  pass(5)
  // The host's own message accounts for one new line; anything beyond it came from somebody else.
  expect(lines()).toBeGreaterThan(before + 1)

  const [rose] = gifts()
  party.showGift(party.table, {
    from: host,
    to: party.table.players[0].player,
    gift: rose,
    count: 500,
  })
  const warm = status(host).hotPoint!
  // The gift accounts for 500 times `coin_num`. Robots that have come since `cold` was read add
  // ten points each, which makes the result strictly greater.
  expect(warm).toBeGreaterThan(cold + 500 * rose.coin_num)
  // Index 0 is the newest message. The giver appears with the host's title, the taker by seat
  // number.
  expect(party.table.messages.giftsAndCommentsFor(host).msg[0].content).toMatch(
    /^\[房主\]\S+ 送给 \d号玩家$/,
  )
})
