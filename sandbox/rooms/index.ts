/*
 * Builds the single lobby that holds the rooms and ties it to accounts, sockets, medals and the
 * wallet. While loading, it opens the rooms that the types list and starts a timer that advances
 * them. Finished games come back through `addGame`. The imported `rooms` object is filled in here,
 * so other modules can ask about rooms without importing the lobby.
 */
import { accountOf, createPlayer, statisticsFor } from '../accounts'
import { after, now } from '../clock'
import { addScore } from '../events/contest'
import { countForTournament } from '../events/tournament'
import { awardMedal, countMedal } from '../medals'
import { seenBy } from '../people'
import { countAction } from '../progress'
import { isConnected, push } from '../sockets'
import { takeTimeCard } from '../goods'
import { charge } from '../wallet'
import { type Player, Refusal, rooms, type Routes } from '../world'
import { Archive } from './archive'
import { botProfiles } from './botProfiles'
import { Lobby } from './lobby'
import { zroomOf } from './zroom'
import { roomRoutes as routesOf } from './routes'
import type { FinishedGame } from './services'
import { storyGameOf } from './story/calls'

const medals = { wins: 3, manyWins: 4, merlinHit: 6, regular: 9 } as const

function addGame(player: Player, game: FinishedGame) {
  const { isWin, experience, hasHitMerlin } = game
  if (game.contest) addScore(player, game.contest)
  const { userOutcome } = player.record
  // `statisticsFor` gets new totals, not increments: after 4 games, 2 wins and 10 experience, a
  // win worth 3 passes 13, 5 and 3.
  const wins = userOutcome.winNum + (isWin ? 1 : 0)
  const total = userOutcome.experience + experience
  player.record.userOutcome = statisticsFor(total, userOutcome.totalNum + 1, wins)
  // Robots keep statistics, but no progress, tournament count or medals come from their games.
  if (player.isBot) return []
  countAction(player, 'game')
  countForTournament(player)
  return [
    ...(isWin ? awardMedal(player, medals.wins) : []),
    ...(isWin ? awardMedal(player, medals.manyWins) : []),
    ...(hasHitMerlin ? awardMedal(player, medals.merlinHit) : []),
  ]
}

const profiles = botProfiles()
export const archive = new Archive()

/** Creates a robot that isn't in any room yet. */
export const newBot = (): Player => {
  const bot = createPlayer(profiles.next().value)
  const { totalNum, winNum } = bot.record.userOutcome
  countMedal(bot, medals.regular, totalNum)
  countMedal(bot, medals.manyWins, winNum)
  countMedal(bot, medals.wins, winNum)
  return bot
}

export const lobby = new Lobby({
  now,
  wallTime: Date.now,
  random: Math.random,
  charge,
  takeTimeCard,
  newBot,
  seenBy,
  push,
  isConnected,
  follows: (player, other) => accountOf(player).follows.has(other),
  addGame,
  archive: (place) => archive.keep(place, now()),
})

// Within the loop, `rooms` is the type's own list and hides the imported object.
for (const { zType, gameType, rooms = [] } of lobby.kinds) {
  for (const room of rooms) lobby.open({ zType, gameType, ...room })
}

// Advance all rooms every second: without real players, no request would advance them.
const playOn = (): void => {
  // The next run is booked before `step`, so an error thrown there doesn't break the chain.
  after(1000, playOn)
  lobby.step()
}
playOn()

// The object is filled, not replaced, because importing modules already hold a reference to it.
Object.assign(rooms, {
  current(player) {
    const place = lobby.ownPlaceOf(player)
    return place && zroomOf(place.room)
  },
  of(player) {
    const place = lobby.placeOf(player)
    return place && zroomOf(place.room)
  },
  byGame(gId) {
    const place = lobby.find(gId)
    return place && zroomOf(place.room)
  },
  votesSeenBy(player) {
    const place = lobby.placeOf(player)
    return (place && storyGameOf(place)?.ballot.rounds) ?? []
  },
  byNumber(zId) {
    const room = lobby.rooms.get(zId)
    return room && zroomOf(room)
  },
  // A player without a place yields undefined, which equals no number, so that player is refused,
  // as is a channel name that isn't numeric.
  admits: (player, channelName) => lobby.placeOf(player)?.room.zId === Number(channelName),
  invite(player, gId) {
    if (!player.isBot) return false
    const place = lobby.find(gId)
    // A `Refusal` is an ordinary "no" for the caller; other errors are passed on.
    try {
      if (place) lobby.enter(player, place.room, 'join')
      return !!place
    } catch (error) {
      if (error instanceof Refusal) return false
      throw error
    }
  },
  isThere(player, gId) {
    const place = lobby.find(gId)
    if (!place) return false
    // `table` belongs to `gId` and may be a finished game's, while `room.table` is the room's
    // current one.
    const { room, table } = place
    const isWithRoom = !!room.table.sitterOf(player) || room.watchers.has(player)
    return isWithRoom || room.presence.audience(table).includes(player)
  },
  forget(player) {
    lobby.setPooling(player, false)
    lobby.placeOf(player)?.room.forget(player)
  },
  showGift(gId, given) {
    const place = lobby.find(gId)
    if (place?.table.has(given.from)) place.room.showGift(place.table, given)
  },
} satisfies typeof rooms)

export const roomRoutes: Routes = routesOf(lobby)
