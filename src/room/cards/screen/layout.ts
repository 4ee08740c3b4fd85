import type { Place } from '../opponents'

interface Spot {
  /** Distance from the left edge to the centre of the seat, in rpx. */
  readonly x: number
  readonly isSmall?: boolean
}

const waitingSpots = [125, 375, 625]
const playerSpots: Readonly<Record<number, readonly number[]>> = {
  1: [375],
  2: [235, 515],
  3: waitingSpots,
}
const [left, right] = [
  [62, 174],
  [576, 688],
]

/**
 * Returns the positions of the three places around the table. During a game, the players are
 * together in the centre. Empty places are smaller, and beside or between the players.
 */
export const spotsOf = (places: readonly Place[], isRunning: boolean): readonly Spot[] => {
  const isTaken = places.map(({ user }) => !user.isEmpty)
  const players = isTaken.filter(Boolean).length
  if (!isRunning || !players) return waitingSpots.map((x) => ({ x }))
  const first = isTaken.indexOf(true)
  const last = isTaken.lastIndexOf(true)
  let seated = 0
  return places.map((_, index) => {
    if (isTaken[index]) return { x: playerSpots[players][seated++] }
    const x =
      index < first ? left[index] : index > last ? right[right.length - places.length + index] : 375
    return { x, isSmall: true }
  })
}
