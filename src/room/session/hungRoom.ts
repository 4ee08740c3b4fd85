import { toast } from '@/kit'
import { ApiErrno } from '@/records'
import { useGame } from '@/store'
import { stopPolls } from '@/server/poll'
import { tellNoAnswer } from '@/server/request'
import { leaveRoom } from './leaveRoom'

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

/** Ends the voice of a room whose page may be gone. */
export const leaveVoice = async () => {
  const game = useGame()
  const { engine } = game
  game.bindEngine(null)
  game.setInEngineRoom(false)
  await engine?.leaveChannel()
}

/** Leaves the room in the bubble and its voice channel; false when the player is still in it. */
export const leaveHungRoom = async () => {
  const reply = await leaveRoom(useGame().hangingRoom.gId ?? '')
  if (!reply) return tellNoAnswer()
  if (reply.error.errno === ApiErrno.gameRunning) toast(reply.error.errmsg)
  if (reply.error.errno !== ApiErrno.ok) return false
  stopPolls()
  dropHungRoom()
  await leaveVoice()
  return true
}
