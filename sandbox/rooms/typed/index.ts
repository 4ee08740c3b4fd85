/*
 * Defines the room kind for team-vote games played by text, as changes on top of `teamVote`.
 * Messages from players enter through `write`, which checks them, posts them and lets a robot
 * answer if its number is mentioned. `step` drives the table's robot chatter: it queues greetings
 * and posts queued messages whose time has come.
 */
import { Refusal } from '../../world'
import type { RoomCall, RoomKind } from '../kind'
import type { Place } from '../lobby'
import { teamVote } from '../teamVote'
import { TypedGame } from './game'
import { greeting } from './lines'
import { say, sayWhatIsDue, typeAsRobot } from './talk'

/**
 * Compared with the string's `length` after trimming, so a character outside the basic Unicode
 * plane counts as two.
 */
const longest = 40
const greetings = 2

const write: RoomCall<void> = ({ player, params }, place) => {
  const { table } = place
  const text = (params.content ?? '').trim()
  const seat = table.seatOf(player)
  const { game } = table
  if (seat === undefined) throw new Refusal(500, '观战时不能发言')
  if (!text) throw new Refusal(500, '请输入文字')
  if (text.length > longest) throw new Refusal(500, `最多${longest}个字`)
  if (game instanceof TypedGame && !game.mayWrite(seat))
    throw new Refusal(500, '坏人刺杀不允许好人发言')
  say(place, seat, text)
  // Only the first number counts, and seats are shown from 1: "5号" gives 4. Without a match the
  // result is NaN, which is no seat.
  const called = Number(/(\d+)号/.exec(text)?.[1]) - 1
  if (game instanceof TypedGame && game.seats.includes(called)) game.answer(called)
}

/** Lets one or two robots greet the real players at a new table. */
const greet = (place: Place) => {
  const { sitters } = place.table
  // Greetings stop once a game or any message exists, and need a real player at the table. Until
  // the first one is posted this passes on each step, but `typeAsRobot` ignores a robot that
  // already has a line waiting.
  if (
    place.table.game ||
    place.table.messages.lastId ||
    sitters.every(({ player }) => player.isBot)
  )
    return
  const robots = sitters.filter(({ player }) => player.isBot).slice(0, greetings)
  // Adding the index gives the two robots consecutive numbers and so different greetings.
  robots.forEach(({ player }, index) =>
    typeAsRobot(place, place.table.seatOf(player)!, greeting(place.table.gId + index)),
  )
}

/** Team-vote rooms in which players write instead of speaking. */
export const typed: RoomKind = {
  ...teamVote,
  gameType: 3,
  name: (max) => `${teamVote.minPlayers}-${max}人Tolvane文字房`,
  statusPath: 'api/v1/game/statusbycharacters',
  robotsEvery: 2000,
  rooms: [
    { zId: 1020, isPermanent: true, max: 6 },
    { zId: 1021, isPermanent: true, max: 7, residents: 7 },
  ],
  moves: { ...teamVote.moves, 'g/overspeech': () => ({ do: 'overspeech' }) },
  calls: { 'g/spublic': write },
  newGame(host, now, place) {
    // Start the game with an empty log.
    place.table.messages.clear()
    return new TypedGame(host, now, place)
  },
  beforeGame: (place, viewer) => ({
    ...teamVote.beforeGame!(place, viewer),
    // Nobody can have ended a speech before the game, so both flags start at 0.
    ofSeat: () => ({ overSpeech: 0, badOverSpeech: 0 }),
  }),
  step(room) {
    const place = { room, table: room.table }
    greet(place)
    sayWhatIsDue(place)
  },
}
