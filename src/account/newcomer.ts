import { report } from '@/api'
import { storage } from '@/kit'
import { framePainted } from '@/utils/timers'

const day = 24 * 60 * 60 * 1000

const firstOpen = () => Number(storage.get('firstCidTime'))

/** Number of days since the player first opened the app, rounded up; Infinity if unknown. */
export const daysSinceFirstOpen = () =>
  firstOpen() ? Math.ceil((Date.now() - firstOpen()) / day) : Infinity

/**
 * Reports an event, with the present time as `timeName`, if the player first opened the app at most
 * seven days ago. Otherwise returns false.
 */
export const reportNewcomer = (
  event: string,
  timeName: 'openAppTime' | 'joinTime' | 'StartTime',
) => {
  if (daysSinceFirstOpen() > 7) return false
  const details = {
    deviceId: storage.get('deviceId'),
    firstCidTime: firstOpen(),
    [timeName]: Date.now(),
  }
  // The whole screen often changes at the same moment: let it be painted first.
  void framePainted().then(() => report(event, details))
  return true
}
