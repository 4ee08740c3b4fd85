import type { Player } from '../world'
import type { Archive } from './archive'
import type { RoomKind } from './kind'
import { Room } from './room'
import type { Services } from './services'

const step = 5000
const longest = 6 * 3600_000

/**
 * Simulates a whole game that began at `startedAt`, and archives it as a game of these players.
 * Card games aren't archived, because they have no replay. Robots play for the players, except in
 * storyteller games. The players' statistics don't change.
 */
export function playPast(
  kind: RoomKind,
  players: readonly Player[],
  { gId, startedAt }: { readonly gId: number; readonly startedAt: number },
  { services, archive }: { readonly services: Services; readonly archive: Archive },
): void {
  let clock = startedAt
  const room = new Room(
    kind,
    { zId: 0, isPermanent: true },
    {
      ...services,
      now: () => clock,
      wallTime: () => clock,
      charge: () => undefined,
      push: () => undefined,
      addGame: () => [],
      archive: (place) => archive.keep(place, clock),
    },
    () => gId,
  )
  for (const player of players) room.join(player)
  // Let a minute pass without polls: then all players are offline, and robots can play for them.
  clock += 60_000
  room.begin()
  const { table } = room
  for (; !table.game?.isOver && clock < startedAt + longest; clock += step) room.step()
}
