import { App } from '@capacitor/app'
import { Capacitor } from '@capacitor/core'

/** Tells when another app or the lock takes the place of this one, and when it is back. */
export const followForeground = (listener: (visible: boolean) => void) => {
  if (!Capacitor.isNativePlatform()) {
    return document.addEventListener('visibilitychange', () => listener(!document.hidden))
  }
  // A system's question pauses Android, and a notification centre makes iPhones inactive: the
  // player sees the app below both.
  const isIphone = Capacitor.getPlatform() === 'ios'
  void App.addListener('appStateChange', ({ isActive }) => {
    if (isActive || !isIphone) listener(isActive)
  })
  if (isIphone) void App.addListener('pause', () => listener(false))
}
