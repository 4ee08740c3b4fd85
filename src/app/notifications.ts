/*
 * Asks for leave to show notifications on Android from API level 33, where this became a runtime
 * permission.
 */
import { requestPermission, systemInfo } from '@/kit'

export const askForNotifications = async () => {
  const { platform, apiLevel } = systemInfo()
  if (platform !== 'android' || apiLevel < 33) return
  const answer = await requestPermission('android.permission.POST_NOTIFICATIONS')
  if (answer === 'failed') console.warn('the notification permission could not be requested')
}
