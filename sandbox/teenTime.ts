import { accountOf } from './accounts'
import { clockSpeed } from './clock'
import { did, doneToday } from './progress'
import type { Player } from './world'

const dailyLimit = 60 * 60_000
/** The app's pause between two heartbeats. */
const heartbeatInterval = 6000

/** Counts the time in teen mode by heartbeats; true when that of today is used up. */
export function isTeenTimeUp(player: Player): boolean {
  if (!accountOf(player).youngPass) return false
  did(player, 'teenTime', heartbeatInterval * clockSpeed())
  return doneToday(player, 'teenTime') > dailyLimit
}
