import { KeepAwake } from '@capacitor-community/keep-awake'
import { Capacitor, SystemBars, SystemBarsStyle } from '@capacitor/core'
import { Haptics, ImpactStyle } from '@capacitor/haptics'
import { Keyboard } from '@capacitor/keyboard'
import { ScreenOrientation } from '@capacitor/screen-orientation'
import { SplashScreen } from '@capacitor/splash-screen'
import { systemInfo } from './device'

/** Ignores the error if a device lacks a feature that the app doesn't depend on. */
const ignore = () => {}

export const vibrate = (kind: 'long' | 'light') => {
  const done =
    kind === 'long'
      ? Haptics.vibrate({ duration: 400 })
      : Haptics.impact({ style: ImpactStyle.Medium })
  done.catch(ignore)
}

/** Keeps the screen on, or lets the system switch it off again. */
export const keepAwake = (on: boolean) => {
  ;(on ? KeepAwake.keepAwake() : KeepAwake.allowSleep()).catch(ignore)
}

export const lockPortrait = () => {
  ScreenOrientation.lock({ orientation: 'portrait-primary' }).catch(ignore)
}

export const closeSplash = () => {
  document.getElementById('splash')?.remove()
  SplashScreen.hide().catch(ignore)
}

/** Makes the clock and the battery readable. `dark` means that the top of the page is dark. */
export const colourSystemBars = (dark: boolean) => {
  // The style `Dark` means light text on a dark background. In older Android web views, the clock
  // is above the page, and always has a dark background.
  const isClockAbovePage = systemInfo().safeAreaInsets.top === 0
  const style = dark || isClockAbovePage ? SystemBarsStyle.Dark : SystemBarsStyle.Light
  SystemBars.setStyle({ style }).catch(ignore)
}

const followPhone = (listener: (height: number) => void) => {
  const handles = [
    Keyboard.addListener('keyboardWillShow', ({ keyboardHeight }) => listener(keyboardHeight)),
    Keyboard.addListener('keyboardWillHide', () => listener(0)),
  ]
  return () => handles.forEach((handle) => void handle.then(({ remove }) => remove()))
}

/**
 * Measures the height of the keyboard. Most browsers let the keyboard cover a part of the page.
 * Older browsers, and those inside other apps, reduce the page's height instead.
 */
const followBrowser = (listener: (height: number) => void) => {
  const view = window.visualViewport
  let height = 0
  let fullHeight = innerHeight
  const measure = () => {
    const mayShrink =
      matchMedia('(pointer: coarse)').matches && document.activeElement?.matches('input, textarea')
    if (!mayShrink) fullHeight = innerHeight
    const hidden = Math.round(fullHeight - view!.height * view!.scale)
    const now = hidden > 120 ? hidden : 0
    if (now !== height) listener((height = now))
  }
  view?.addEventListener('resize', measure)
  return () => view?.removeEventListener('resize', measure)
}

/** Calls `listener` with the height of the keyboard when it opens, and with 0 when it closes. */
export const onKeyboardHeight = (listener: (height: number) => void) =>
  (Capacitor.isNativePlatform() ? followPhone : followBrowser)(listener)
