import { Capacitor } from '@capacitor/core'
import { PushNotifications } from '@capacitor/push-notifications'
import { ref } from 'vue'
import { devicePlugin } from './device'

const id = ref('')

const setInstallationId = async () => void (id.value = (await devicePlugin.getId()).identifier)

/**
 * `usePushService` needs a shell that was built with the operator's keys of the push service:
 * Android ends an app that registers without them. Without it, and on a phone that the service
 * doesn't reach, the id only names this installation.
 */
export const loadPushClientId = async (usePushService: boolean) => {
  if (!usePushService || !Capacitor.isNativePlatform()) return setInstallationId()
  await PushNotifications.addListener('registration', ({ value }) => void (id.value = value))
  await PushNotifications.addListener('registrationError', setInstallationId)
  await PushNotifications.register()
  // Android's question is asked by the app itself.
  if (Capacitor.getPlatform() === 'ios') PushNotifications.requestPermissions().catch(() => {})
}

/** The id under which the servers reach this phone; "" while there is none yet. Reactive. */
export const pushClientId = () => id.value
