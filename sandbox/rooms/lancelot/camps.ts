import { TeamVoteRole as Role } from '../../../src/records'
import { type Random, shuffled } from '../chance'
import { isEvil } from '../teamVote/lineUp'
import { seenAtDeal } from '../teamVote/sight'

const { boss, morgana, goodLancelot, evilLancelot, merlin, percival, oberon, servant } = Role

const common = [goodLancelot, merlin, percival, evilLancelot, morgana, boss, servant, servant]
const lineUps: Readonly<Record<number, readonly number[]>> = {
  8: common,
  9: [...common, servant],
  10: [...common, servant, oberon],
}

export const lineUp = (players: number) => lineUps[players]

export const isLancelot = (role: number) => role === goodLancelot || role === evilLancelot

/** Returns a number for each mission: 1 = the Lancelots change sides before it; otherwise 0. */
export const drawSwaps = (random: Random) => {
  const missions = shuffled([1, 2, 3, 4], random).slice(0, 2)
  return [0, 1, 2, 3, 4].map((mission) => (missions.includes(mission) ? 1 : 0))
}

/** Whether a role plays for the evil camp in a mission. */
export const isEvilIn = (role: number, mission: number, swaps: readonly number[]) => {
  if (!isLancelot(role)) return isEvil(role)
  const isTurned = swaps.slice(0, mission).filter((digit) => digit === 1).length % 2 === 1
  return (role === evilLancelot) !== isTurned
}

/** Like `seenAtDeal`, but Merlin, Morgana and the boss also recognise the evil Lancelot. */
export const seenAtLancelotDeal = (own: number, other: number): number => {
  if (other !== evilLancelot) return seenAtDeal(own, other)
  if (own === merlin) return Role.knownEvil
  return own === boss || own === morgana ? other : Role.hidden
}
