import { randomInt } from 'node:crypto'

/** Returns a random prize. The higher its weight, the higher its chance. */
export function weightedRandom<Prize>(
  prizes: readonly Prize[],
  weightOf: (prize: Prize) => number,
): Prize {
  let rest = randomInt(prizes.reduce((sum, prize) => sum + weightOf(prize), 0))
  return prizes.find((prize) => (rest -= weightOf(prize)) < 0)!
}
