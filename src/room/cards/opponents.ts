import { isSet, type EmptySeat, type SeatList, type SeatUser } from '@/records'

const places = 3
/** A spectator watches from the place of this seat. */
const spectatorSeat = 9

const nobody: EmptySeat = { isSelf: 0, isEmpty: 1, isHost: 0, userBase: {} }

const isTaken = ({ isEmpty }: SeatUser) => isEmpty !== 1
const isOwn = (seat: SeatUser) => isTaken(seat) && isSet(seat.isSelf)
const isHost = ({ isHost }: SeatUser) => isSet(isHost)

/** The three seats around the table. The player's own place is his, or the host's for a spectator. */
export const opponentsOf = ({ user }: SeatList, isSpectator: boolean): SeatList => {
  const others = user.filter(
    (seat, index) => !isOwn(seat) && !(isSpectator && index === spectatorSeat),
  )
  const guests = others.filter((seat) => isTaken(seat) && !isHost(seat))
  const free = others.filter((seat) => !isTaken(seat))
  const seen = isSpectator && others.length >= places ? [...guests, ...free] : others
  return { userNum: 0, user: [...seen, nobody, nobody, nobody].slice(0, places) }
}
