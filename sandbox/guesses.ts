import { now } from './clock'
import { Refusal } from './world'

const triesBeforeLock = 5
const lockTime = 10 * 60_000

/** Wrong tries at one short secret. */
export interface Guesses {
  wrong: number
  lockedUntil: number
}

export const noGuesses = (): Guesses => ({ wrong: 0, lockedUntil: 0 })

/**
 * Four characters are soon guessed: every fifth wrong try closes the door for a while, to the right
 * one too.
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
