import type { Place } from '../opponents'

interface Spot {
  /** rpx from the left edge to the middle of the seat */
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
 * Where the three places stand. In a game the players move together, and free places make room at
 * their sides.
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
