import { today } from '../progress'
import { type Player, players } from '../world'

interface Score {
  day: string
  today: number
  all: number
}

const scores = new Map<Player, Score>()

/** Adds points to a player's scores in the card-game contest, for today and in total. */
export function addScore(player: Player, points: number): void {
  const score = scores.get(player) ?? { day: '', today: 0, all: 0 }
  if (score.day !== today()) Object.assign(score, { day: today(), today: 0 })
  score.today += points
  score.all += points
  scores.set(player, score)
}

let haveRobotsPoints = false

/** Gives 30 robots 2, 4, 6 … points before the first ranking, so that it isn't empty. */
const giveRobotsFirstPoints = () => {
  if (haveRobotsPoints) return
  haveRobotsPoints = true
  const robots = [...players.values()].filter((player) => player.isBot && !scores.has(player))
  robots.slice(0, 30).forEach((player, place) => addScore(player, 2 + 2 * place))
}

/** Returns all players with points, today's or in total, best first. */
export function ranking(isToday: boolean): { readonly player: Player; readonly score: number }[] {
  giveRobotsFirstPoints()
  return [...scores]
    .map(([player, { day, today: points, all }]) => ({
      player,
      score: isToday ? (day === today() ? points : 0) : all,
    }))
    .filter(({ score }) => score)
    .sort((a, b) => b.score - a.score)
}
