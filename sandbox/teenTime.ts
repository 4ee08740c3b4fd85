import { accountOf } from './accounts'
import { clockSpeed } from './clock'
import { countAction, doneToday } from './progress'
import type { Player } from './world'

const dailyLimit = 60 * 60_000
/** Time between two heartbeats of the app, in ms. */
const heartbeatInterval = 6000

/** Call at each heartbeat. Returns whether a player in teen mode has used up today's hour. */
export function isTeenTimeUp(player: Player): boolean {
  if (!accountOf(player).youngPass) return false
  countAction(player, 'teenTime', heartbeatInterval * clockSpeed())
  return doneToday(player, 'teenTime') > dailyLimit
}
