import { useGame } from '@/store'
import type { Room } from '@/room/session/roomContext'
import { takeSeat } from '@/room/session/takeSeat'

/** Returns the indexes of the seats that are neither taken nor locked. */
const freeSeatIndexes = () => {
  const { gameUserSList, lockIndex } = useGame()
  const isLocked = (seat: number) => lockIndex.includes(seat)
  return gameUserSList.user.flatMap(({ isEmpty }, seat) =>
    isEmpty === 1 && !isLocked(seat) ? [seat] : [],
  )
}

/** Gives the spectator a random free seat, whichever seat was tapped. */
export const sitDown = async (room: Pick<Room, 'refreshStatus'>) => {
  const free = freeSeatIndexes()
  const seat = free[Math.floor(Math.random() * free.length)]
  if (seat !== undefined) await takeSeat(room, seat)
}
