import { now } from './clock'
import { weakMemoize } from './weakMemoize'
import type { Player } from './world'

/** What moves tasks. */
export type Deed =
  | 'login'
  | 'game'
  | 'chat'
  | 'gift'
  | 'follow'
  | 'share'
  | 'order'
  | 'festival'
  | 'bag'
  | 'tournament'
  | 'teenTime'

interface Progress {
  today: string
  week: string
  readonly day: Map<Deed, number>
  readonly ofWeek: Map<Deed, number>
  /** Since the player came. */
  readonly ever: Map<Deed, number>
  /** Rewards taken; those of a day begin with it. */
  readonly taken: Set<string>
}

export const today = (): string => new Date(now()).toDateString()
/** Its Monday. */
const thisWeek = (): string => {
  const day = new Date(now())
  day.setDate(day.getDate() - ((day.getDay() + 6) % 7))
  return day.toDateString()
}

const keptProgress = weakMemoize<Player, Progress>(() => ({
  today: today(),
  week: thisWeek(),
  day: new Map([['login', 1]]),
  ofWeek: new Map(),
  ever: new Map([['login', 1]]),
  taken: new Set(),
}))

function progressOf(player: Player): Progress {
  const known = keptProgress(player)
  if (known.today !== today()) {
    known.today = today()
    known.day.clear()
    known.day.set('login', 1)
  }
  if (known.week !== thisWeek()) {
    known.week = thisWeek()
    known.ofWeek.clear()
  }
  return known
}

const count = (deeds: Map<Deed, number>, deed: Deed, by: number) =>
  deeds.set(deed, (deeds.get(deed) ?? 0) + by)

/** Moves all tasks of the player that ask for this. */
export function did(player: Player, deed: Deed, by = 1): void {
  const { day, ofWeek, ever } = progressOf(player)
  count(day, deed, by)
  count(ofWeek, deed, by)
  count(ever, deed, by)
}

export const doneToday = (player: Player, deed: Deed): number =>
  progressOf(player).day.get(deed) ?? 0
export const doneThisWeek = (player: Player, deed: Deed): number =>
  progressOf(player).ofWeek.get(deed) ?? 0
export const doneEver = (player: Player, deed: Deed): number =>
  progressOf(player).ever.get(deed) ?? 0

export const hasTaken = (player: Player, reward: string): boolean =>
  progressOf(player).taken.has(reward)
/** Notes a reward; false when it was taken before. */
export function take(player: Player, reward: string): boolean {
  const { taken } = progressOf(player)
  return !taken.has(reward) && !!taken.add(reward)
}
