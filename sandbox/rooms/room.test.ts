/*
 * Drives rooms through player requests and checks the reply codes along with the state of the
 * `Room` and its game. One helper seats ready players; a second builds on it, starts a game and
 * skips to a phase. `join` hands out the first empty seat, so an index into `people` is also a
 * seat number until somebody moves, and the first player is the host. The clocks move only by
 * hand, through `time.wall` and `pass`, so the tests can wait for minutes without delay. The tests
 * run from the waiting room through a game to what outlasts it: kept seats, a new host and
 * restored settings.
 */
import { afterEach, describe, expect, it } from 'vitest'
import {
  type GiftMessage,
  hostSeat,
  type MessageReply,
  TeamVotePhase as Phase,
  type TeamVoteStatus,
} from '../../src/records'
import { createPlayer } from '../accounts'
import { control } from '../control'
import { resetSwitches } from '../switches'
import type { Player } from '../world'
import { isEvil } from './teamVote/lineUp'
import type { Game } from './teamVote/game'
import { testLobby } from './testLobby'

const rose = {
  gift_id: 1,
  name: '玫瑰',
  pic_thumb: '',
  pic_url: '',
  isSvga: 0,
  picIndex: '',
  coin_num: 1,
  gold_coin_num: 0,
  is_gold_coin_gift: 0,
  charm_num: 1,
} as const

/**
 * The price checks below count on these 30 coins: they pay for extra time, which leaves 20, but
 * not for a role. The lobby's own tools are handed on too, so that a test can also move the
 * clocks.
 */
const seatPlayers = (count: number, seed = 1) => {
  const lobby = testLobby(seed)
  const people = Array.from({ length: count }, () => createPlayer({ coins: 30 }))
  for (const player of people) {
    lobby.act(player, 'join')
    lobby.act(player, 'ready')
  }
  return { ...lobby, people }
}

/** Starts a game with real players who all stay online, and skips to `phase`. */
const playTo = (phase: number, count = 5) => {
  const table = seatPlayers(count)
  const { people, act, call, room } = table
  act(people[0], 'start')
  const { gId } = room.table
  // `game` and `gId` keep pointing to this first game. Once it is over, `room.table` is already
  // the table of the next one, so the result has to be read from here.
  const game = room.table.game as Game
  const toPhase = (next: number) => {
    // The loop ends only when the phase matches, so `next` must still lie ahead. With a phase that
    // the game has left for good, the test would hang.
    while (game.phase !== next) call(people[1], 'g/closestage', { gId })
  }
  toPhase(phase)
  const team = (player: Player, actionType: string, params: object) => {
    const reply = call(player, 'g/tsubmit', { gId, actionType, ...params })
    // A refusal comes back as its bare code, but success comes back as data. Turning data into 200
    // lets tests compare both in the same way.
    return typeof reply === 'number' ? reply : 200
  }
  const ask = (player: Player, path: string, params: object = {}) => {
    const reply = call(player, path, { gId, ...params })
    return typeof reply === 'number' ? reply : 200
  }
  return { ...table, gId, game, toPhase, team, ask }
}

describe('before the game', () => {
  it('only the host can start a game, with at least five ready players', () => {
    const { people, act } = seatPlayers(4)
    expect(act(people[0], 'start')).toBe(500)
    const late = createPlayer()
    // The fifth player sits but isn't ready. `start` needs every online player to be ready, so
    // five seats alone aren't enough. The host counts as ready anyway.
    act(late, 'join')
    expect(act(people[0], 'start')).toBe(500)
    act(late, 'ready')
    expect(act(people[1], 'start')).toBe(500)
    expect(act(people[0], 'start')).toBe(200)
    expect(act(createPlayer(), 'join')).toBe(500)
  })

  it('players learn that they were removed by the host, or for being offline', () => {
    const { people, act, call, time, pass, room } = seatPlayers(3)
    const poll = (player: Player) => call(player, 'api/v1/game/status', { gameId: room.table.gId })
    expect(act(people[1], 'kickout', { yUId: people[2].record.userBase.tolvaneId })).toBe(500)
    expect(act(people[0], 'kickout', { yUId: people[2].record.userBase.tolvaneId })).toBe(200)
    expect(poll(people[2])).toBe(440)
    // Together, the two jumps make 130 s without a request from `people[1]`, but only 30 s for the
    // host, who speaks up between them. So the next step removes only one of the two.
    time.wall += 100_000
    // Any request shows that the player is online.
    act(people[0], 'ready')
    time.wall += 30_000
    pass(1)
    expect(poll(people[1])).toBe(441)
    expect(poll(people[0])).toMatchObject({ zroom: { num: 1 } })
    // Taking a seat again deletes the stored reason for the removal, so the same poll that
    // returned 440 now returns the room.
    act(people[2], 'join')
    expect(poll(people[2])).toMatchObject({ zroom: { num: 2 } })
  })

  it('players on seats that the host locks move to free ones', () => {
    const { people, act, call, room } = seatPlayers(7)
    // Frees seat 0, which the move below needs, and hands the room to the next online player in
    // seat order.
    act(people[0], 'leave')
    expect(room.host).toBe(people[1])
    const configure = (max: number) =>
      call(people[1], 'z/changeroomrole', {
        zId: room.zId,
        roleConfig: JSON.stringify({ max, roleData: {} }),
      })
    // Six players are left, so a limit of five is refused, and nobody loses a seat by it. With
    // six, seat 6 no longer exists, and its player moves to the first empty seat, 0.
    expect(configure(5)).toBe(500)
    configure(6)
    expect(room.table.seatOf(people[6])).toBe(0)
    const status = call<TeamVoteStatus>(people[1], 'api/v1/game/status', {
      gameId: room.table.gId,
    })
    expect(status.zroom.lockSeats).toEqual([6, 7, 8, 9])
  })
})

describe('in the game', () => {
  it('spectators can leave, players cannot', () => {
    const { people, act } = playTo(Phase.captainPicks)
    const spectator = createPlayer()
    act(spectator, 'spectate')
    expect(act(people[1], 'leave')).toBe(451)
    expect(act(people[1], 'spectatetree')).toBe(451)
    expect(act(spectator, 'spectateout')).toBe(200)
    // Leaving twice is no error by default, so a phone can repeat the request. A switch makes this
    // stricter, as a test further down shows.
    expect(act(spectator, 'spectateout')).toBe(200)
  })

  it('only the captain can choose the team, and change it once', () => {
    const { people, game, team, toPhase } = playTo(Phase.captainPicks)
    const captain = people[game.captain]
    const other = people[(game.captain + 1) % 5]
    expect(team(other, 'tmsubmit', { seqIds: '0,1' })).toBe(500)
    // The first mission needs two different seats that exist. The next four attempts fail for one
    // seat, no seat, the same seat twice, and seat 9 in a game of five.
    expect(team(captain, 'tmsubmit', { seqIds: '0' })).toBe(500)
    expect(team(captain, 'tmsubmit', { seqIds: '' })).toBe(500)
    expect(team(captain, 'tmsubmit', { seqIds: '0,0' })).toBe(500)
    expect(team(captain, 'tmsubmit', { seqIds: '0,9' })).toBe(500)
    expect(team(captain, 'tmsubmit', { seqIds: '0,1' })).toBe(200)
    toPhase(Phase.captainConfirms)
    // This is the one change that the captain has. The next attempt is refused even though its
    // team would be valid, and so [1, 2] remains.
    expect(team(captain, 'tmsubmit', { seqIds: '1,2' })).toBe(200)
    expect(team(captain, 'tmsubmit', { seqIds: '3,2' })).toBe(500)
    expect(team(captain, 'tmconfirm', { seqIds: '1,2' })).toBe(200)
    expect(game.team).toEqual([1, 2])
  })

  it('a vote can be repeated after a lost reply, but not changed', () => {
    const { people, game, team, pass } = playTo(Phase.teamVote)
    expect(team(createPlayer(), 'tmvote', { vote: 1 })).toBe(500)
    for (const player of people) expect(team(player, 'tmvote', { vote: 2 })).toBe(200)
    // The same vote again is accepted without a second effect, whereas the other vote is refused.
    // The result below still lists each seat once, with `people[0]` among the opposed.
    expect(team(people[0], 'tmvote', { vote: 2 })).toBe(200)
    expect(team(people[0], 'tmvote', { vote: 1 })).toBe(500)
    pass(3)
    expect(game.phase).toBe(Phase.teamVoteResult)
    expect(game.mission.proposals[0]).toMatchObject({ opposed: [0, 1, 2, 3, 4], isApproved: false })
  })

  it('the evil camp wins when the fifth team is rejected', () => {
    const { people, game, team, toPhase, call, gId } = playTo(Phase.captainPicks)
    // Collects the seats of the captains. Five different ones after five proposals prove that the
    // role moves on with each rejection.
    const captains = new Set<number>()
    for (let proposal = 1; proposal <= 5; proposal++) {
      captains.add(game.captain)
      const { game: shown } = call<TeamVoteStatus>(people[0], 'api/v1/game/status', {
        gameId: gId,
      })
      expect(shown.bolForceTeamRound).toBe(proposal === 5 ? 1 : 0)
      toPhase(Phase.teamVote)
      for (const player of people) team(player, 'tmvote', { vote: 2 })
      // After four rejections, another captain picks a team. The fifth ends the game at once, with
      // no mission cards in between.
      toPhase(proposal < 5 ? Phase.captainPicks : Phase.over)
    }
    expect(captains.size).toBe(5)
    expect(game.outcome).toEqual({ isGoodWin: false, ending: 4 })
  })

  it('only team members can play mission cards, and good players no fail cards', () => {
    const { people, game, team } = playTo(Phase.missionCards)
    for (const [seat, player] of people.entries()) {
      const isMember = game.team.includes(seat)
      const mayFail = isMember && isEvil(game.roleOf(seat))
      // The order matters: 2 is the fail card and is tried first. An evil member gets 200 for it
      // and 500 for the 1 that follows. A good member gets 500, then 200, and everyone else is
      // refused twice.
      expect(team(player, 'tkvote', { vote: 2 })).toBe(mayFail ? 200 : 500)
      expect(team(player, 'tkvote', { vote: 1 })).toBe(isMember && !mayFail ? 200 : 500)
    }
  })

  it('only the speaker can buy extra time, once', () => {
    const { people, game, ask, act } = playTo(Phase.speeches)
    const speaker = people[game.speaker]
    const other = people[(game.speaker + 1) % 5]
    // Must be read before the purchase, which moves the end of the speech. The difference of
    // exactly 30 s and the single payment of 10 coins show that the refused second request changed
    // nothing.
    const end = game.endsAt
    expect(ask(other, 'g/vaddtime')).toBe(500)
    expect(act(other, 'vover')).toBe(500)
    expect(ask(speaker, 'g/vaddtime')).toBe(200)
    expect(ask(speaker, 'g/vaddtime')).toBe(500)
    expect(game.endsAt - end).toBe(30_000)
    expect(speaker.record.userAsset.coinNum).toBe(20)
  })

  it('a role is sold to the first player who can pay', () => {
    const { people, game, ask, toPhase } = playTo(Phase.roleGrab)
    const [{ roleId }] = game.offers
    // 433 means too few coins: 30 don't cover the price, but the 100 that `people[1]` gets next
    // do.
    expect(ask(people[0], 'g/selectrole', { roleId })).toBe(433)
    people[1].record.userAsset.coinNum = 100
    expect(ask(people[1], 'g/selectrole', { roleId })).toBe(200)
    const rest = people[1].record.userAsset.coinNum
    // Repeating a purchase succeeds without another charge, so a player whose reply got lost
    // doesn't pay twice. For anyone else, the role is gone, however many coins they have.
    expect(ask(people[1], 'g/selectrole', { roleId })).toBe(200)
    expect(people[1].record.userAsset.coinNum).toBe(rest)
    people[2].record.userAsset.coinNum = 100
    expect(ask(people[2], 'g/selectrole', { roleId })).toBe(500)
    toPhase(Phase.roleDeal)
    expect(game.roleOf(1)).toBe(roleId)
  })

  it('the assassination begins early if all evil players agree, even with short speeches', () => {
    const { people, game, act, pass, room, toPhase } = playTo(Phase.captainPicks)
    // Set after the start on purpose: the game asks the room for this value through a function, so
    // a change reaches a game that is already running.
    room.hasShortSpeeches = true
    toPhase(Phase.speeches)
    const [first, second] = game.evilSeats.map((seat) => people[seat])
    const good = people.find((_, seat) => !isEvil(game.roleOf(seat)))!
    expect(act(good, 'fattack')).toBe(500)
    expect(act(first, 'fattack')).toBe(200)
    // Vote 2 turns the proposal down. After that, the same player can't propose again, but the
    // other evil player can, and then needs the consent of the first.
    expect(act(second, 'fattackvote', { vote: 2 })).toBe(200)
    expect(act(first, 'fattack')).toBe(500)
    expect(act(second, 'fattack')).toBe(200)
    expect(act(good, 'fattackvote', { vote: 1 })).toBe(500)
    expect(act(first, 'fattackvote', { vote: 1 })).toBe(200)
    // The agreement doesn't end the speeches at once: they go on for 5 s and are over after the
    // sixth.
    pass(5)
    expect(game.phase).toBe(Phase.speeches)
    pass(1)
    expect(game.phase).toBe(Phase.beforeAssassination)
  })

  it('evil players can only attack good ones, and all but the assassin pay for it', () => {
    const { people, game, ask, toPhase } = playTo(Phase.teamVote)
    // Marks two missions as won by hand, so that skipping phases from here leads to the
    // assassination instead of a win for the evil camp.
    for (const mission of game.missions.slice(0, 2)) mission.isSuccess = true
    toPhase(Phase.missionCards)
    toPhase(Phase.assassinationPick)
    const merlin = people.findIndex((_, seat) => game.roleOf(seat) === 1)
    const assassin = game.evilSeats.find((seat) => game.roleOf(seat) === 5)!
    const morgana = game.evilSeats.find((seat) => game.roleOf(seat) === 4)!
    expect(ask(people[merlin], 'g/attack', { seqId: assassin })).toBe(500)
    expect(ask(people[assassin], 'g/attack', { seqId: morgana })).toBe(500)
    // Marking a target beforehand costs the assassin nothing, and neither does the attack, so all
    // 30 coins remain. Both attackers choose the same victim, so the outcome doesn't depend on
    // whose choice counts.
    expect(ask(people[assassin], 'g/preattack', { seqId: merlin })).toBe(200)
    expect(ask(people[assassin], 'g/attack', { seqId: merlin })).toBe(200)
    expect(ask(people[morgana], 'g/attack', { seqId: merlin })).toBe(200)
    expect(people[assassin].record.userAsset.coinNum).toBe(30)
    expect(people[morgana].record.userAsset.coinNum).toBe(20)
    toPhase(Phase.over)
    expect(game.outcome).toMatchObject({ isGoodWin: false })
  })
})

it('players get the same seats when they join the next game', () => {
  const { people, room, gId, toPhase, call, act } = playTo(Phase.teamVote)
  toPhase(Phase.over)
  const next = room.table.gId
  const poll = (player: Player, gameId: number) =>
    call<TeamVoteStatus | string>(player, 'api/v1/game/status', { gameId })
  expect(poll(people[1], gId)).toMatchObject({ nextGId: next, game: { status: Phase.over } })
  // The seat in the next game is only reserved: until the player joins, a poll gets nothing but
  // 'ping'. Joining confirms the reserved seat instead of handing out a new one.
  expect(poll(people[1], next)).toBe('ping')
  act(people[1], 'join', { gId: next })
  expect(poll(people[1], next)).toMatchObject({ game: { status: Phase.waiting } })
  expect(room.table.seatOf(people[1])).toBe(1)
  // The request names the finished game, yet it also frees the reserved seat in the next one,
  // because this player hasn't joined there.
  act(people[2], 'leave', { gId })
  expect(room.table.seatOf(people[2])).toBeUndefined()
  expect(poll(people[3], gId)).toMatchObject({ game: { status: Phase.over } })
})

it('players who join the next game too late learn why they lost their seats', () => {
  const { people, room, gId, toPhase, act, call, time, pass } = playTo(Phase.teamVote)
  toPhase(Phase.over)
  const next = room.table.gId
  // The last two players don't confirm their seats. One of them is then kicked, and the other
  // stays silent for 130 s, which gives the codes 440 and 441.
  for (const player of people.slice(0, 3)) act(player, 'join', { gId: next })
  act(people[0], 'kickout', { gId: next, yUId: people[3].record.userBase.tolvaneId })
  time.wall += 100_000
  for (const player of people.slice(0, 3)) act(player, 'ready', { gId: next })
  time.wall += 30_000
  pass(1)
  const poll = (player: Player) => call(player, 'api/v1/game/status', { gameId: next })
  expect([poll(people[3]), poll(people[4])]).toEqual([440, 441])
  expect(call(people[4], 'api/v1/game/status', { gameId: gId })).toMatchObject({ nextGId: next })
})

describe('servers with the stricter rules of `/sandbox/servers`', () => {
  // The switches are shared by all rooms, so without a reset the stricter rules would leak into
  // the tests that follow.
  afterEach(resetSwitches)

  it('a player who asks to watch loses the seat before a game, but not during it', () => {
    // Six players, because one loses the seat before the start and a game needs five.
    const { people, act, room } = seatPlayers(6)
    act(people[5], 'spectate')
    expect(room.table.seatOf(people[5])).toBe(5)
    control.servers({ seats: '1' })
    act(people[5], 'spectate')
    expect(room.table.seatOf(people[5])).toBeUndefined()
    act(people[0], 'start')
    act(people[4], 'spectate')
    expect(room.table.seatOf(people[4])).toBe(4)
  })

  it('a player who has already left gets a refusal for leaving again', () => {
    const { people, act } = seatPlayers(3)
    control.servers({ leaving: '1' })
    const codes = ['leave', 'leave', 'spectateout'].map((way) => act(people[1], way))
    expect(codes).toEqual([200, 500, 500])
  })
})

it('a game goes on after the host deletes the account, and the next game has another host', () => {
  const { people, room, toPhase, pass } = playTo(Phase.teamVote)
  // In a running game the seat stays taken, and the player is only marked as gone for good. The
  // mark is copied to the next table, where the first step removes the player and the room picks a
  // new host.
  room.forget(people[0])
  toPhase(Phase.over)
  pass(1)
  expect(room.table.players.map(({ player }) => player)).toEqual(people.slice(1))
  expect(room.host).toBe(people[1])
})

it('a permanent room gets its original settings back after it was empty for a while', () => {
  const { lobby, call, time, pass } = testLobby()
  const room = lobby.open({ zType: 2, gameType: 1, isPermanent: true })
  const [host, loud] = [createPlayer(), createPlayer()]
  lobby.enter(host, room, 'spectate')
  room.sitDown(host, hostSeat)
  lobby.enter(loud, room, 'join')
  const { gId } = room.table
  const settings = () => [room.kind.zType, room.max, room.isPrivate, room.muted.size]
  const before = settings()
  call(host, 'g/ostravelsetspeak', { gId, ySeqId: 0, type: 1 })
  call(host, 'z/changeroomtype', { zId: room.zId, type: 1 })
  call(host, 'z/changeroomztype', { zId: room.zId, ztype: 0 })
  const changed = settings()
  // All four settings must differ from the original ones, or the last check would pass for a value
  // that was never restored.
  expect(changed.map((value, index) => value === before[index])).not.toContain(true)
  lobby.step()
  for (const player of [host, loud]) room.leave(room.table, player)
  // An empty room keeps its settings for 60 s: after 59 s they are unchanged, and the 2 s added
  // below cross the limit.
  time.wall += 59_000
  pass(1)
  expect(settings()).toEqual(changed)
  time.wall += 2000
  pass(1)
  expect(settings()).toEqual(before)
})

it('test tools work only in test rooms, and for people in them', () => {
  const { lobby, room, call } = seatPlayers(1)
  const stranger = createPlayer()
  // This room has the tools, but the stranger isn't in it. The second room lets the stranger in
  // but has no tools, hence the other code, 403.
  expect(call(stranger, 'g/addrobot', { gId: room.table.gId })).toBe(500)
  const other = lobby.open()
  call(stranger, 'g/submitaction', { actionType: 'joinroom', zId: other.zId })
  expect(call(stranger, 'g/addrobot', { gId: other.table.gId })).toBe(403)
})

it('names in gift messages contain no spaces, and viewers recognise their own gifts', () => {
  const { room, act, call } = testLobby()
  const [seated, spectator] = ['Ann', 'Big Red Fox'].map((nickName) => createPlayer({ nickName }))
  act(seated, 'join')
  act(spectator, 'spectate')
  // Calls the table directly, so no coins are charged and the room pushes nothing. Viewers find
  // the gift in their messages.
  room.table.showGift({ from: spectator, to: seated, gift: rose, count: 3 })
  const gifts = (viewer: Player) =>
    call<MessageReply>(viewer, 'api/v1/game/msg', { gameId: room.table.gId }).msgList
      .msg as GiftMessage[]
  const [gift] = gifts(seated)
  // The text is split at plain spaces, so a name must not contain any: 'Big Red Fox' stays one
  // word thanks to its no-break spaces. Seat 0 is shown as number 1.
  const words = gift.content.split(' ')
  expect([words[0], words[2]]).toEqual(['[观众]Big\u00a0Red\u00a0Fox', '1号玩家'])
  expect(gift).toMatchObject({ name: '玫瑰', giftCount: 3, user: { isSelf: 0 } })
  expect(gifts(spectator)[0].user.isSelf).toBe(1)
})
