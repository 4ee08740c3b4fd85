/** Tickets that a tap buys, each for ten diamonds and one point of luck. */
export const drawSizes = [1, 10, 100] as const
export const ticketPrice = 10

/** Luck that starts a burst, and how long one lasts in seconds. */
export const fullLuck = 300
export const fullBurst = 180

/** Segments of the wheel by prize id, counted against the clock from the pointer. */
const segments: Readonly<Record<number, number>> = { 1: 0, 2: 1, 3: 2, 4: 4, 5: 5, 6: 3 }

const turn = 1500
const wholeTurns = 2

/** How far and how long the wheel turns to bring a prize under the pointer. */
export const spinTo = (prizeId: number) => {
  const turns = wholeTurns + (segments[prizeId] ?? 0) / 6
  return { degrees: 360 * turns, duration: turn * turns }
}
