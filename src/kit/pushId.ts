import { Capacitor } from '@capacitor/core'
import { Device } from '@capacitor/device'
import { PushNotifications } from '@capacitor/push-notifications'

let id = ''

/**
 * `usePushService` needs a shell that was built with the operator's keys of the push service:
 * Android ends an app that registers without them. Without it the id only names this installation.
 */
export const loadPushClientId = async (usePushService: boolean) => {
  if (usePushService && Capacitor.isNativePlatform()) {
    await PushNotifications.addListener('registration', ({ value }) => (id = value))
    await PushNotifications.register()
  } else {
    id = (await Device.getId()).identifier
  }
}

/** The id under which the servers reach this phone; "" while there is none yet. */
export const pushClientId = () => id
