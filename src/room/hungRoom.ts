import { useGame } from '@/store'

/** May the player enter this game without leaving the room that hangs in the bubble? */
export const checkLevitatedSphere = (gId: number | string) => {
  const { myInitLevitatedSphere, hangingRoom } = useGame()
  return !myInitLevitatedSphere || `${gId}` === `${hangingRoom.gId}`
}

export const dropHungRoom = () => {
  const game = useGame()
  game.myInitLevitatedSphere?.hide()
  game.setMyInitLevitatedSphere(null)
  game.setHangRoomBool(false)
  game.setHangingRoom({})
}
