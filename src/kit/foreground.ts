import { App } from '@capacitor/app'
import { Capacitor } from '@capacitor/core'

/** Calls `listener` when the player leaves the app or locks the phone, and on return. */
export const followForeground = (listener: (visible: boolean) => void) => {
  if (!Capacitor.isNativePlatform()) {
    return document.addEventListener('visibilitychange', () => listener(!document.hidden))
  }
  // Android sends "pause" also for a permission dialog, and iPhones become inactive below the
  // notification centre. The player still sees the app then.
  const isIphone = Capacitor.getPlatform() === 'ios'
  void App.addListener('appStateChange', ({ isActive }) => {
    if (isActive || !isIphone) listener(isActive)
  })
  if (isIphone) void App.addListener('pause', () => listener(false))
}
