import { Capacitor } from '@capacitor/core'
import { PushNotifications } from '@capacitor/push-notifications'
import { devicePlugin } from './device'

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
    id = (await devicePlugin.getId()).identifier
  }
}

/** The id under which the servers reach this phone; "" while there is none yet. */
export const pushClientId = () => id
