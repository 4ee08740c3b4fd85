import { accountOf } from './accounts'
import { signOutDevices } from './sockets'
import { newKey, type Player, players } from './world'

/** Issues a new account key; a device that still uses the old one is signed out. */
export function signIn(player: Player, deviceId: string): string {
  signOutDevices(player)
  players.delete(player.uId)
  player.uId = player.record.userBase.UId = newKey()
  player.signedIn = true
  players.set(player.uId, player)
  accountOf(player).deviceId = deviceId
  return player.uId
}
