import { TeamVoteRole as Role } from '../../../src/records'
import { previousSeat } from '../circle'

/**
 * The goddess is the right to check a player's camp, which passes to the checked player. Only games
 * with the boss have it. The player before the first captain is the first holder.
 */
export const firstGoddess = (roles: ReadonlyMap<number, number>, captain: number): number[] =>
  [...roles.values()].includes(Role.boss) ? [previousSeat([...roles.keys()], captain)] : []

export const isCheckDue = (holders: readonly number[], mission: number) =>
  holders.length > 0 && mission >= 2 && mission <= 4

/** Returns the seats that can be checked: those that have never held the goddess. */
export const checkable = (seats: readonly number[], holders: readonly number[]) =>
  seats.filter((seat) => !holders.includes(seat))
