import { report } from '@/api'
import { storage } from '@/kit'
import { framePainted } from '@/utils/timers'

const day = 24 * 60 * 60 * 1000

const firstOpen = () => Number(storage.get('firstCidTime'))

/** Which day of a player it is since he first opened the app; endless when nobody noted that. */
export const daysSinceFirstOpen = () =>
  firstOpen() ? Math.ceil((Date.now() - firstOpen()) / day) : Infinity

/**
 * Reports what a player does in his first seven days, with the time under the given name. False
 * when he has been here for longer.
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
  // It often tells of a moment that changes the whole screen.
  void framePainted().then(() => report(event, details))
  return true
}
