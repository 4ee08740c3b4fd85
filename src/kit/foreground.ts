import { App } from '@capacitor/app'
import { Capacitor } from '@capacitor/core'

/** Calls `listener` when the player leaves the app, locks the phone, or returns to the app. */
export const followForeground = (listener: (visible: boolean) => void) => {
  if (!Capacitor.isNativePlatform()) {
    return document.addEventListener('visibilitychange', () => listener(!document.hidden))
  }
  // On iPhones, ignore an `appStateChange` to inactive, and on Android, ignore "pause": the player
  // may still see the app, behind the notification centre or a permission dialog.
  const isIphone = Capacitor.getPlatform() === 'ios'
  void App.addListener('appStateChange', ({ isActive }) => {
    if (isActive || !isIphone) listener(isActive)
  })
  if (isIphone) void App.addListener('pause', () => listener(false))
}
