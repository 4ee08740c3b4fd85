import { $API } from '@/api'
import { storage } from '@/kit'

const day = 24 * 60 * 60 * 1000

/**
 * Reports what a player does in his first seven days, with the time under the given name. False
 * when he has been here for longer.
 */
export const reportNewcomer = (event: string, timeName: 'joinTime' | 'StartTime') => {
  const firstCidTime = Number(storage.get('firstCidTime'))
  const now = Date.now()
  if (!firstCidTime || Math.ceil((now - firstCidTime) / day) > 7) return false
  $API.statistics
    .submit(event, { deviceId: storage.get('deviceId'), firstCidTime, [timeName]: now })
    .catch(() => {})
  return true
}
