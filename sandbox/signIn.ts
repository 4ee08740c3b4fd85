import { accountOf } from './accounts'
import { signOutDevices } from './sockets'
import { newKey, type Player, players } from './world'

/** Signs a player in with a new account key. Devices with the old key are signed out. */
export function signIn(player: Player, deviceId: string): string {
  signOutDevices(player)
  players.delete(player.uId)
  player.uId = player.record.userBase.UId = newKey()
  player.signedIn = true
  players.set(player.uId, player)
  accountOf(player).deviceId = deviceId
  return player.uId
}
