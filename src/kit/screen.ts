import { KeepAwake } from '@capacitor-community/keep-awake'
import { Capacitor, SystemBars, SystemBarsStyle } from '@capacitor/core'
import { Haptics, ImpactStyle } from '@capacitor/haptics'
import { Keyboard } from '@capacitor/keyboard'
import { ScreenOrientation } from '@capacitor/screen-orientation'
import { SplashScreen } from '@capacitor/splash-screen'
import { systemInfo } from './device'

/** For comforts that a device may lack: the app goes on without. */
const ignore = () => {}

export const vibrate = (kind: 'long' | 'light') => {
  const done =
    kind === 'long'
      ? Haptics.vibrate({ duration: 400 })
      : Haptics.impact({ style: ImpactStyle.Medium })
  done.catch(ignore)
}

/** Keeps the screen on, or leaves it to the system again. */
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

/** Makes the clock, the battery and the like readable on a page that is `dark` at its top. */
export const colourSystemBars = (dark: boolean) => {
  // Android's older web views begin below the clock, which then stands on the window's own dark.
  const isBesidePage = systemInfo().safeAreaInsets.top === 0
  const style = dark || isBesidePage ? SystemBarsStyle.Dark : SystemBarsStyle.Light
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
 * Browsers tell only how much of the page is left to see. Those within other apps, and older ones,
 * shrink the page itself while somebody writes.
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

/** Tells the keyboard's height whenever it opens or closes (0). */
export const onKeyboardHeight = (listener: (height: number) => void) =>
  (Capacitor.isNativePlatform() ? followPhone : followBrowser)(listener)
