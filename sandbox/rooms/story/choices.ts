import { type Random, shuffled } from '../chance'
import { Role } from './roles'
import type { Town } from './rules'

/** Number of players that a role chooses each night, and whether the role skips the first night. */
const picks: Readonly<
  Record<number, { readonly count: number; readonly skipsFirstNight?: boolean }>
> = {
  [Role.demon]: { count: 1, skipsFirstNight: true },
  [Role.poisoner]: { count: 1 },
  [Role.butler]: { count: 1 },
  [Role.diviner]: { count: 2 },
  [Role.monk]: { count: 1, skipsFirstNight: true },
}

/** Returns the number of players that the player on `seat` has to choose tonight. */
export const picksTonight = (town: Town, seat: number) => {
  const { shown, isDead, deathRound } = town.person(seat)
  if (shown === Role.crowKeeper) return isDead && deathRound === town.round ? 1 : 0
  const pick = picks[shown]
  return !pick || isDead || (pick.skipsFirstNight && town.round === 1) ? 0 : pick.count
}

/** Returns a robot's random choice for tonight. Evil robots don't choose members of their camp. */
export const chooseTargets = (town: Town, seat: number, random: Random): number[] => {
  const isEvil = town.isEvil(seat)
  const open = town.living.filter((other) => other !== seat && !(isEvil && town.isEvil(other)))
  return shuffled(open, random).slice(0, picksTonight(town, seat))
}
