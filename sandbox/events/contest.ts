import { today } from '../progress'
import { type Player, players } from '../world'

interface Score {
  day: string
  today: number
  all: number
}

const scores = new Map<Player, Score>()

/** Points of the card-game contest. */
export function addScore(player: Player, points: number): void {
  const score = scores.get(player) ?? { day: '', today: 0, all: 0 }
  if (score.day !== today()) Object.assign(score, { day: today(), today: 0 })
  score.today += points
  score.all += points
  scores.set(player, score)
}

let haveRegularsScored = false

/** Regulars have played before anybody looks; points grow with their place in the tavern. */
const scoreRegulars = () => {
  if (haveRegularsScored) return
  haveRegularsScored = true
  const robots = [...players.values()].filter((player) => player.isBot && !scores.has(player))
  robots.slice(0, 30).forEach((player, place) => addScore(player, 2 + 2 * place))
}

/** Everybody with points, best first. */
export function ranking(isToday: boolean): { readonly player: Player; readonly score: number }[] {
  scoreRegulars()
  return [...scores]
    .map(([player, { day, today: points, all }]) => ({
      player,
      score: isToday ? (day === today() ? points : 0) : all,
    }))
    .filter(({ score }) => score)
    .sort((a, b) => b.score - a.score)
}
