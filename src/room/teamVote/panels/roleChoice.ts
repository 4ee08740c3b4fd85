import type { TeamVoteRoleSet } from '@/records'

/** Extra evil roles among which the host can choose. */
export const extraRoles = [2, 6, 7] as const

/**
 * Returns the room's roles after the host taps an extra role. With ten players, the tapped role is
 * left out and the two others play; with fewer players, only the tapped role plays.
 */
export const chooseRole = (
  roleSet: TeamVoteRoleSet,
  players: number,
  role: number,
): TeamVoteRoleSet => ({
  ...roleSet,
  [players]: players === 10 ? extraRoles.filter((other) => other !== role).join(',') : String(role),
})
