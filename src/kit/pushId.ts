import { Capacitor } from '@capacitor/core'
import { PushNotifications } from '@capacitor/push-notifications'
import { ref } from 'vue'
import { devicePlugin } from './device'

const id = ref('')

const setInstallationId = async () => void (id.value = (await devicePlugin.getId()).identifier)

/**
 * Loads the id of this phone for push messages. With `usePushService`, the phone app must contain
 * the operator's keys for the push service: without them, it crashes on Android. Without the
 * service, the id only identifies this installation.
 */
export const loadPushClientId = async (usePushService: boolean) => {
  if (!usePushService || !Capacitor.isNativePlatform()) return setInstallationId()
  await PushNotifications.addListener('registration', ({ value }) => void (id.value = value))
  await PushNotifications.addListener('registrationError', setInstallationId)
  await PushNotifications.register()
  // Ask for the permission to show messages. On Android, the app does so with `requestPermission`.
  if (Capacitor.getPlatform() === 'ios') PushNotifications.requestPermissions().catch(() => {})
}

/** Returns the id from `loadPushClientId`, or "" as long as there is none. Reactive. */
export const pushClientId = () => id.value
