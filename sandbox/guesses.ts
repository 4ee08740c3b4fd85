import { now } from './clock'
import { Refusal } from './world'

const triesBeforeLock = 5
const lockTime = 10 * 60_000

/** Wrong attempts to enter a code or password. */
export interface Guesses {
  wrong: number
  lockedUntil: number
}

export const noGuesses = (): Guesses => ({ wrong: 0, lockedUntil: 0 })

/**
 * Throws a refusal if a code or password is wrong. Both have only four characters, so every fifth
 * wrong attempt in a row blocks all attempts for ten minutes.
 */
export function checkGuess(guesses: Guesses, name: string, isRight: () => boolean): void {
  if (now() < guesses.lockedUntil) throw new Refusal(500, `${name}错误次数过多，请稍后再试`)
  if (isRight()) {
    guesses.wrong = 0
    return
  }
  guesses.wrong += 1
  if (guesses.wrong % triesBeforeLock === 0) guesses.lockedUntil = now() + lockTime
  throw new Refusal(500, `${name}错误`)
}
