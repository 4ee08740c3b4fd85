/*
 * Maps request names to handlers for rooms with a human or an automatic storyteller. Small
 * wrappers check the caller first (a seat, the host, a running game) and throw a `Refusal`, so the
 * handlers themselves only deal with valid callers. The shared table `storyCalls` is spread into
 * `storytellerCalls` and `autoCalls`, and the latter adds one request for each entry in
 * `nightActions`.
 */
import type { RoomActionReply } from '../../../src/records'
import { Refusal } from '../../world'
import { wholeNumber, wholeNumbers } from '../calls'
import type { RoomCall, RoomCalls } from '../kind'
import type { Place } from '../lobby'
import { AutoGame } from './autoGame'
import { randomBoard } from './cast'
import { magicBook } from './information'
import { nightActions } from './nightActions'
import { notesOf, postPublic } from './roomNotes'
import { seatName } from './roles'
import { StoryGame } from './storyGame'
import type { Talks } from './talks'

/**
 * Longer lines are cut without notice, while a bulletin over its limit is refused.
 */
const longestLine = 100
const longestBulletin = 1000

/**
 * Undefined before a game starts, and also if the table has a game of another kind.
 */
export const storyGameOf = ({ table }: Place) =>
  table.game instanceof StoryGame ? table.game : undefined

/**
 * Trims before cutting, so spaces at the start don't use up the 100 characters. A text of nothing
 * but spaces is refused.
 */
export const readLine = ({ content = '' }: Readonly<Record<string, string>>) => {
  const line = content.trim().slice(0, longestLine)
  if (!line) throw new Refusal(500, '请输入文字')
  return line
}

/** Makes a handler for players with a seat. Spectators get a refusal. */
const seated =
  <Payload>(handle: (seat: number, ...rest: Parameters<RoomCall>) => Payload): RoomCall<Payload> =>
  (call, place) => {
    const seat = place.table.seatOf(call.player)
    // Compares with undefined because 0 would be a valid seat number.
    if (seat === undefined) throw new Refusal(500, '请先入座')
    return handle(seat, call, place)
  }

/**
 * Checks the player, not the seat: a host who only watches passes, too.
 */
const forHost =
  <Payload>(handle: RoomCall<Payload>): RoomCall<Payload> =>
  (call, place) => {
    if (call.player !== place.room.host) throw new Refusal(500, '只有房主可以操作')
    return handle(call, place)
  }

/**
 * Adds the need for a running game to that for a seat, and hands over the game's talks.
 */
const talking = <Payload>(
  handle: (talks: Talks, seat: number, params: Readonly<Record<string, string>>) => Payload,
) =>
  seated((seat, { params }, place) => {
    const talks = storyGameOf(place)?.talks
    if (!talks) throw new Refusal(500, '游戏还未开始')
    return handle(talks, seat, params)
  })

const addressOf = (talks: Talks, seat: number, params: Readonly<Record<string, string>>) =>
  talks.address(seat, Number(params.talk_type), Number(params.receiver_id))

/** Requests from people in rooms with a human or an automatic storyteller. */
const storyCalls: RoomCalls = {
  'api/v1/ostravelgame/votedata': (_call, place) => storyGameOf(place)?.ballot.rounds ?? [],
  'api/v1/talk/gamelist': (call, place) => {
    const seat = place.table.seatOf(call.player)
    // Spectators and rooms without a game get an empty list here rather than a refusal.
    return seat === undefined ? [] : (storyGameOf(place)?.talks.list(seat) ?? [])
  },
  'api/v1/records/gamerecords': talking((talks, seat, params) => ({
    rows: talks.rows(
      seat,
      addressOf(talks, seat, params),
      Math.min(wholeNumber(params.limit) || 30, 100),
    ),
  })),
  'api/v1/talk/message/gametext': talking((talks, seat, params) =>
    talks.say(seat, addressOf(talks, seat, params), params.text ?? ''),
  ),
  'api/v1/talk/game/unread/clear': talking((talks, seat, params) =>
    talks.markRead(seat, addressOf(talks, seat, params)),
  ),
  'g/ostravelgetspycontent': seated((seat, _call, place) => {
    const game = storyGameOf(place)
    if (!game) throw new Refusal(500, '游戏还未开始')
    return { strContent: game.spyContent(seat) }
  }),
  'g/ostravelspublic': seated((seat, { params, player }, place) => {
    const content = readLine(params)
    const game = storyGameOf(place)
    // During a game the line goes through the game, which can apply its own rules; otherwise it is
    // posted in the room.
    if (game) game.speak(seat, content)
    else postPublic(place, player, content)
  }),
  'g/ostravelrolerandom': forHost(({ params }, { room }) => {
    const players = wholeNumber(params.nums)
    // Written as a negated range so that NaN is refused as well: both comparisons are false for
    // it.
    if (!(players >= room.kind.minPlayers && players <= room.kind.seats)) {
      throw new Refusal(500, '人数不正确')
    }
    return { roleConfig: randomBoard(players, room.services.random) }
  }),
}

/** Requests for muting players and for the notice board. Parties use them, too. */
export const hostCalls = {
  'g/ostravelsetspeak': forHost(({ params }, { room, table }) => {
    // Muting applies to the person who sits there now, so it isn't tied to the seat. A type other
    // than '1' unmutes.
    const player = table.seats[wholeNumber(params.ySeqId)]?.player
    if (!player) throw new Refusal(500, '该座位没有玩家')
    if (params.type === '1') room.muted.add(player)
    else room.muted.delete(player)
  }),
  'z/showbulletin': (_call, { room }) => ({ bulletin: notesOf(room).bulletin }),
  'z/bulletin': forHost(({ params }, { room }) => {
    // A request without a text clears the notice board. Exactly 1000 characters are still
    // accepted.
    const { bulletin = '' } = params
    if (bulletin.length > longestBulletin) throw new Refusal(500, '公告不能超过1000字')
    notesOf(room).bulletin = bulletin
  }),
} satisfies RoomCalls

/** Requests from people in rooms with a human storyteller. */
export const storytellerCalls: RoomCalls = { ...storyCalls, ...hostCalls }

/** Reads the seats that a player has chosen. The parameter's name depends on the role. */
const targetsOf = ({ ySeqId, selectSeqId, selectSeqIds }: Readonly<Record<string, string>>) =>
  wholeNumbers(ySeqId ?? selectSeqId ?? selectSeqIds)

/**
 * Makes a handler for a player's action in an `AutoGame`: it reads the chosen seats, and wraps the
 * answer as `result`. Actions without a choice get the same treatment, and the game checks the
 * number of targets.
 */
const withoutStoryteller = (
  answer: (game: AutoGame, seat: number, targets: readonly number[]) => RoomActionReply['result'],
) =>
  seated((seat, { params }, { table }) => {
    if (!(table.game instanceof AutoGame)) throw new Refusal(500, '游戏还未开始')
    return { result: answer(table.game, seat, targetsOf(params)) }
  })

/** Requests from people in rooms with an automatic storyteller. */
export const autoCalls: RoomCalls = {
  ...storyCalls,
  ...Object.fromEntries(
    Object.keys(nightActions).map((name) => [
      `g/submitaction ${name}`,
      withoutStoryteller((game, seat, targets) => game.act(seat, name, targets)),
    ]),
  ),
  // Write all roles into the tester's log: in these rooms, seats don't show the roles of others.
  'g/getrole': seated((seat, _call, { room, table }) => {
    // This check must stay ahead of the log entry, which reveals every role to the caller.
    if (!room.options.hasTestTools) throw new Refusal(403, '仅限测试房间')
    if (!(table.game instanceof AutoGame)) throw new Refusal(500, '游戏还未开始')
    const { game } = table
    const roles = game.town.seats.map((other) => `${seatName(other)}${magicBook(game.town, other)}`)
    game.log(roles.join('、'), [seat])
  }),
  'g/submitaction ostravelkillerskill': withoutStoryteller((game, seat, [target]) =>
    game.shoot(seat, target),
  ),
}

/** Reads the role ids that the host has chosen; returns [] if the text can't be read. */
export const readBoard = (text = ''): number[] => {
  try {
    const roles: unknown = JSON.parse(text)
    // Converts entries but doesn't check them: ["3", "x"] becomes [3, NaN]. `isBoard` refuses NaN
    // as an unknown role, and [] because the demon is missing.
    return Array.isArray(roles) ? roles.map(Number) : []
  } catch {
    // Broken text isn't an error here; it counts as an empty choice.
    return []
  }
}
