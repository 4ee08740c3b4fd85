import { TeamVoteRole as Role } from '../../../src/records'
import { previousSeat } from '../circle'

/** The goddess plays only against the boss; the seat before the first captain holds her first. */
export const firstGoddess = (roles: ReadonlyMap<number, number>, captain: number): number[] =>
  [...roles.values()].includes(Role.boss) ? [previousSeat([...roles.keys()], captain)] : []

export const isCheckDue = (holders: readonly number[], mission: number) =>
  holders.length > 0 && mission >= 2 && mission <= 4

/** Nobody is checked twice, and no holder at all. */
export const checkable = (seats: readonly number[], holders: readonly number[]) =>
  seats.filter((seat) => !holders.includes(seat))
