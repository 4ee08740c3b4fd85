/*
 * Waits until the push client id exists, then reports the app's first start and stores its time,
 * which stops later reports. The steps call each other through one timer, `pending`, and
 * `noteDevice` starts nothing while it is set.
 */
import { $API } from '@/api'
import { pushClientId, storage } from '@/kit'
import { isAccepted } from '@/records'

let pending: ReturnType<typeof setTimeout> | undefined

const later = (step: () => unknown, ms: number) => {
  pending = setTimeout(() => {
    pending = undefined
    void step()
  }, ms)
}

const report = async () => {
  const deviceId = pushClientId()
  const firstCidTime = Date.now()
  const event = { deviceId, firstCidTime }
  const reply = await $API.statistics.submit('新用户-首次打开APP', event).catch(() => undefined)
  // Without a reply the cycle starts again; a refusal ends it until the next `noteDevice`.
  if (!reply) return later(waitForId, 1000)
  if (!isAccepted(reply)) return
  storage.set('deviceId', deviceId)
  storage.set('firstCidTime', firstCidTime)
}

const waitForId = () => {
  if (!pushClientId()) later(waitForId, 1000)
  else if (!storage.get('firstCidTime')) later(report, 3500)
}

/** Stores the device's id. Reports the app's first start, unless `firstCidTime` is stored. */
export const noteDevice = () => {
  storage.set('deviceId', pushClientId())
  if (storage.get('deviceId') && !pending) later(waitForId, 1000)
}
