import { type Random, shuffled } from '../chance'
import { Role } from './roles'
import type { Town } from './rules'

/** How many targets a role picks, and whether it does so in the first night. */
const picks: Readonly<
  Record<number, { readonly count: number; readonly isNotFirstNight?: boolean }>
> = {
  [Role.demon]: { count: 1, isNotFirstNight: true },
  [Role.poisoner]: { count: 1 },
  [Role.butler]: { count: 1 },
  [Role.diviner]: { count: 2 },
  [Role.monk]: { count: 1, isNotFirstNight: true },
}

/** How many players somebody chooses tonight. */
export const picksTonight = (town: Town, seat: number) => {
  const { shown, isDead, deathRound } = town.person(seat)
  if (shown === Role.crowKeeper) return isDead && deathRound === town.round ? 1 : 0
  const pick = picks[shown]
  return !pick || isDead || (pick.isNotFirstNight && town.round === 1) ? 0 : pick.count
}

/** A robot's targets: he knows his camp, and nothing else. */
export const chooseTargets = (town: Town, seat: number, random: Random): number[] => {
  const isEvil = town.isEvil(seat)
  const open = town.living.filter((other) => other !== seat && !(isEvil && town.isEvil(other)))
  return shuffled(open, random).slice(0, picksTonight(town, seat))
}
