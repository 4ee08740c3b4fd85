export type Chance = () => number

/** Returns a function like `Math.random`. With the same seed, it returns the same numbers. */
export const chanceFrom = (seed: number): Chance => {
  let state = (seed * 2654435761) >>> 0
  return () => {
    state = (state + 0x6d2b79f5) >>> 0
    let mixed = Math.imul(state ^ (state >>> 15), state | 1)
    mixed ^= mixed + Math.imul(mixed ^ (mixed >>> 7), mixed | 61)
    return ((mixed ^ (mixed >>> 14)) >>> 0) / 4294967296
  }
}

export const randomBetween = (chance: Chance, from: number, to: number) =>
  from + chance() * (to - from)

export const pick = <T>(chance: Chance, list: readonly T[]) =>
  list[Math.floor(chance() * list.length)]

/** Returns a `Math` object that takes its random numbers from `chance`. */
export const mathOf = (chance: Chance): Math =>
  Object.defineProperties(
    {},
    {
      ...Object.getOwnPropertyDescriptors(Math),
      random: { value: chance },
    },
  ) as Math
