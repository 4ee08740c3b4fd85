import type { SeatList, SeatUser } from '@/records'

const places = 3
/** Index of the tenth seat, which spectators don't see at the table. */
const seatHiddenFromSpectators = 9

/** One of the three places for opponents around the table. */
export interface Place {
  /** Index of the seat in the room; undefined if the room has no seat for this place. */
  readonly seat?: number
  readonly user: SeatUser
}

const nobody: Place = { user: { isSelf: 0, isEmpty: 1, isHost: 0, userBase: {} } }

const isTaken = ({ user }: Place) => user.isEmpty !== 1
const isOwn = (place: Place) => isTaken(place) && place.user.isSelf === 1

/**
 * Returns the three places around the table. The seat at the lower left of the screen isn't one of
 * them: players see themselves there, spectators see the host. In rooms with fewer than three
 * seats, places are left over, so spectators see the host at the table as well.
 */
export const placesOf = ({ user }: SeatList, isSpectator: boolean): readonly Place[] => {
  const others = user
    .map((user, seat) => ({ seat, user }))
    .filter((place) => !isOwn(place) && !(isSpectator && place.seat === seatHiddenFromSpectators))
  const guests = others.filter((place) => isTaken(place) && !place.user.isHost)
  const free = others.filter((place) => !isTaken(place))
  const seen = isSpectator && others.length >= places ? [...guests, ...free] : others
  return [...seen, nobody, nobody, nobody].slice(0, places)
}

export const opponentsOf = (seats: SeatList, isSpectator: boolean): SeatList => ({
  userNum: 0,
  user: placesOf(seats, isSpectator).map(({ user }) => user),
})
