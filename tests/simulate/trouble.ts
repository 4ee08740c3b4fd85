import { between, type Chance, pick } from './chance'
import type { State } from './line'

export interface Trouble {
  readonly kind: State | 'locked' | 'reload'
  /** seconds */
  readonly lasts: number
}

/** Short outages of a good line find the most. */
const kinds: readonly (readonly [kind: Trouble['kind'], from: number, to: number])[] = [
  ['losesCalls', 1, 6],
  ['losesCalls', 1, 12],
  ['losesAnswers', 1, 6],
  ['losesAnswers', 1, 4],
  ['dead', 2, 15],
  ['slow', 5, 20],
  ['locked', 3, 30],
  ['locked', 20, 120],
  ['reload', 0, 0],
]

/** Seconds until the next trouble, and what it is. */
export const nextTrouble = (chance: Chance) => {
  const [kind, from, to] = pick(chance, kinds)
  const trouble: Trouble = { kind, lasts: Math.round(between(chance, from, to)) }
  return { trouble, after: Math.round(between(chance, 15, 60)) }
}
