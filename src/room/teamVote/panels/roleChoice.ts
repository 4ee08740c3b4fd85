import type { TeamVoteRoleSet } from '@/records'

/** The extra evil roles that a host may choose from. */
export const extraRoles = [2, 6, 7] as const

/**
 * The room's roles after a tap on an extra role: with ten players it is the one left out, with
 * fewer the only one that plays.
 */
export const chooseRole = (
  roleSet: TeamVoteRoleSet,
  players: number,
  role: number,
): TeamVoteRoleSet => ({
  ...roleSet,
  [players]: players === 10 ? extraRoles.filter((other) => other !== role).join(',') : String(role),
})
