import type { GameOverRes, TakenSeat } from '../../src/records'
import type { Player } from '../world'
import type { Place } from './lobby'
import { ownRecord, seatUser, viewFor } from './seats'

/** Returns the result of a finished game for one viewer; "ping" (= no news) until it is over. */
export const resultFor = (place: Place, viewer: Player): GameOverRes | 'ping' => {
  const { table } = place
  if (!table.game?.isOver) return 'ping'
  const view = viewFor(place, viewer)
  const players = [...table.seats.keys()]
    .filter((seat) => table.seats[seat])
    .map((seat) => seatUser(place, viewer, view, seat) as TakenSeat)
  return {
    medalCompleteList: table.medals.get(viewer) ?? [],
    user: ownRecord(place, viewer, view),
    ...table.game.resultFor(table.viewerOf(viewer), players),
  }
}
