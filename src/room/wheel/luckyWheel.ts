/** Numbers of tickets that one tap can buy. Each ticket normally adds one point of luck. */
export const drawSizes = [1, 10, 100] as const
export const ticketPrice = 10

/** Luck that starts a phase with better odds, and the length of that phase in seconds. */
export const fullLuck = 300
export const burstDuration = 180

/** Segment of each prize on the wheel, counted anticlockwise from the pointer. */
const segments: Readonly<Record<number, number>> = { 1: 0, 2: 1, 3: 2, 4: 4, 5: 5, 6: 3 }

const turnDuration = 1500
const wholeTurns = 2

/** Returns the angle in degrees and the time in ms in which the wheel turns to a prize. */
export const wheelTurnTo = (prizeId: number) => {
  const turns = wholeTurns + (segments[prizeId] ?? 0) / 6
  return { degrees: 360 * turns, duration: turnDuration * turns }
}
