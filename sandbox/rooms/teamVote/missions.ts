export const missionsToWin = 3
export const proposalsPerMission = 5

const teamSizes: Readonly<Record<number, readonly number[]>> = {
  5: [2, 3, 2, 3, 3],
  6: [2, 3, 4, 3, 4],
  7: [2, 3, 3, 4, 4],
  8: [3, 4, 4, 5, 5],
  9: [3, 4, 4, 5, 5],
  10: [3, 4, 4, 5, 5],
}

export const teamSize = (players: number, mission: number) => teamSizes[players][mission - 1]

/** Whether a mission needs two fail cards to fail: only the fourth, with at least seven players. */
export const needsTwoFails = (players: number, mission: number) => mission === 4 && players >= 7

export const isApproved = (agreed: number, players: number) => agreed > players / 2

export const isFailed = (players: number, mission: number, failCards: number) =>
  failCards >= (needsTwoFails(players, mission) ? 2 : 1)
