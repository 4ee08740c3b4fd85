import type { RoomStatus } from '@/records'
import { useGame } from '@/store'

/** Stores the data that a status has in every room type: the room, its seats and the player. */
export const takeRoomState = ({ game: reply, zroom, userList, user, ...status }: RoomStatus) => {
  const game = useGame()
  userList.user.forEach((seat, index) => {
    if (seat.isEmpty === 1) game.clearUserTagUserListItem(index)
  })
  game.setOfflinePlayer(userList.user)
  game.setGameSelf(user)
  const lockSeats = zroom.lockSeats ?? []
  game.setLockIndex(lockSeats)
  game.setLockSeats(lockSeats)
  game.setIsPrivate(zroom.type === 1)
  game.setBolSpectator(status.bolSpectator === 1)
  game.setSpectatorNum(status.spectatorNum)
  const { parcelInfo } = status
  if (parcelInfo?.parcelStatus && parcelInfo.haveMatchRoom) game.setHaveMatchRoomData(parcelInfo)
  if (!game.statusData) game.setStatusData(reply.statusData)
}
