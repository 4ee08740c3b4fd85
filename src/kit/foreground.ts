import { App } from '@capacitor/app'
import { Capacitor } from '@capacitor/core'

/** Calls `listener` when the player leaves the app, locks the phone, or returns to the app. */
export const followForeground = (listener: (visible: boolean) => void) => {
  if (!Capacitor.isNativePlatform()) {
    return document.addEventListener('visibilitychange', () => listener(!document.hidden))
  }
  // Ignore events that are also sent while the player still sees the app, e.g. behind a permission
  // dialog: `appStateChange` to inactive on iPhones, and "pause" on Android.
  const isIphone = Capacitor.getPlatform() === 'ios'
  void App.addListener('appStateChange', ({ isActive }) => {
    if (isActive || !isIphone) listener(isActive)
  })
  if (isIphone) void App.addListener('pause', () => listener(false))
}
