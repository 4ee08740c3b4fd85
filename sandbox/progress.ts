import { now } from './clock'
import { weakMemoize } from './weakMemoize'
import type { Player } from './world'

/** Things that are counted for each player, mostly for tasks. */
export type Action =
  | 'login' // signed in today; always 1
  | 'game' // finished games, except those led as the storyteller or without a winner
  | 'chat' // sent chat messages; a message to a group counts once
  | 'gift' // gifts to a player; several of the same gift at once, e.g. 7 roses, count as one
  | 'follow' // players whom the player has followed for the first time
  | 'share' // times that the player has shared the game with friends
  | 'order' // purchases for real money
  | 'festival' // times that the player has shared a festival with friends
  | 'bag' // lucky bags bought at festivals
  | 'tournament' // games finished while the weekend tournament was open
  | 'teenTime' // time spent in the app in teen mode, in ms

interface Progress {
  today: string
  week: string
  readonly day: Map<Action, number>
  readonly ofWeek: Map<Action, number>
  /** Number of each action since the player registered. */
  readonly ever: Map<Action, number>
  /** Rewards that the player has claimed. Keys of daily rewards contain the day. */
  readonly taken: Set<string>
}

export const today = (): string => new Date(now()).toDateString()
const thisMonday = (): string => {
  const day = new Date(now())
  day.setDate(day.getDate() - ((day.getDay() + 6) % 7))
  return day.toDateString()
}

const storedProgress = weakMemoize<Player, Progress>(() => ({
  today: today(),
  week: thisMonday(),
  day: new Map([['login', 1]]),
  ofWeek: new Map(),
  ever: new Map([['login', 1]]),
  taken: new Set(),
}))

function progressOf(player: Player): Progress {
  const known = storedProgress(player)
  if (known.today !== today()) {
    known.today = today()
    known.day.clear()
    known.day.set('login', 1)
  }
  if (known.week !== thisMonday()) {
    known.week = thisMonday()
    known.ofWeek.clear()
  }
  return known
}

const count = (actions: Map<Action, number>, action: Action, by: number) =>
  actions.set(action, (actions.get(action) ?? 0) + by)

/** Counts an action of the player for today, for this week and in total. */
export function countAction(player: Player, action: Action, by = 1): void {
  const { day, ofWeek, ever } = progressOf(player)
  count(day, action, by)
  count(ofWeek, action, by)
  count(ever, action, by)
}

export const doneToday = (player: Player, action: Action): number =>
  progressOf(player).day.get(action) ?? 0
export const doneThisWeek = (player: Player, action: Action): number =>
  progressOf(player).ofWeek.get(action) ?? 0
export const doneEver = (player: Player, action: Action): number =>
  progressOf(player).ever.get(action) ?? 0

export const hasTaken = (player: Player, reward: string): boolean =>
  progressOf(player).taken.has(reward)
/** Marks a reward as claimed. Returns false if it already was. */
export function markRewardTaken(player: Player, reward: string): boolean {
  const { taken } = progressOf(player)
  return !taken.has(reward) && !!taken.add(reward)
}
