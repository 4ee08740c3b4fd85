import { App } from '@capacitor/app'
import { Capacitor } from '@capacitor/core'

/** Calls `listener` when the player leaves the app, locks the phone, or returns to the app. */
export const followForeground = (listener: (visible: boolean) => void) => {
  if (!Capacitor.isNativePlatform()) {
    return document.addEventListener('visibilitychange', () => listener(!document.hidden))
  }
  // The player still sees the app behind a notification centre, for which iPhones send
  // `appStateChange`, and behind a permission dialog, for which Android sends "pause". Ignore these
  // events.
  const isIphone = Capacitor.getPlatform() === 'ios'
  void App.addListener('appStateChange', ({ isActive }) => {
    if (isActive || !isIphone) listener(isActive)
  })
  if (isIphone) void App.addListener('pause', () => listener(false))
}
