export const Ending = { missionsFailed: 2, merlinHit: 3, teamRefused: 4, merlinMissed: 5 } as const
export type Ending = (typeof Ending)[keyof typeof Ending]

export interface Outcome {
  readonly isGoodWin: boolean
  readonly ending: Ending
}

export const endingTexts: Readonly<Record<Ending, string>> = {
  [Ending.missionsFailed]: '三次任务失败，坏人阵营胜利',
  [Ending.merlinHit]: '刺杀梅林成功，坏人阵营胜利',
  [Ending.teamRefused]: '强制轮组队失败，坏人阵营胜利',
  [Ending.merlinMissed]: '刺杀梅林失败，好人阵营胜利',
}

export interface Proposal {
  readonly captain: number
  readonly team: readonly number[]
  readonly agreed: readonly number[]
  readonly opposed: readonly number[]
  readonly isApproved: boolean
}

export interface Mission {
  readonly teamSize: number
  readonly proposals: Proposal[]
  /** Seats that played a fail card; undefined until the mission is played. */
  failedBy?: readonly number[]
  isSuccess?: boolean
}

const best = (seats: readonly number[], points: (seat: number) => number) =>
  seats.reduce((first, seat) => (points(seat) > points(first) ? seat : first))

/** Points for finding Merlin: more than a player can get for fail cards. */
const merlinPoints = 10

/**
 * Returns the best player of each camp: the good player who opposed most teams with evil members,
 * and the evil player who found Merlin or played most fail cards.
 */
export const mvps = (
  missions: readonly Mission[],
  seats: readonly number[],
  isEvil: (seat: number) => boolean,
  hasFoundMerlin: (seat: number) => boolean,
) => {
  const badTeams = missions
    .flatMap(({ proposals }) => proposals)
    .filter(({ team }) => team.some(isEvil))
  return {
    good: best(
      seats.filter((seat) => !isEvil(seat)),
      (seat) => badTeams.filter(({ opposed }) => opposed.includes(seat)).length,
    ),
    evil: best(
      seats.filter(isEvil),
      (seat) =>
        missions.filter(({ failedBy }) => failedBy?.includes(seat)).length +
        (hasFoundMerlin(seat) ? merlinPoints : 0),
    ),
  }
}
