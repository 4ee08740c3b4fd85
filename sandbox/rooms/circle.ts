/** Returns the seats in turn order, starting after `seat`, which comes last if it is among them. */
export const seatsAfter = (seats: readonly number[], seat: number): number[] => [
  ...seats.filter((other) => other > seat),
  ...seats.filter((other) => other <= seat),
]

export const nextSeat = (seats: readonly number[], seat: number) => seatsAfter(seats, seat)[0]

export const previousSeat = (seats: readonly number[], seat: number) =>
  seats.filter((other) => other < seat).at(-1) ?? seats.at(-1)!
