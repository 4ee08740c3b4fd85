import { Capacitor } from '@capacitor/core'
import { systemInfo } from '../device'
import { followForeground } from '../foreground'
import { navigationsEnd, openLink, pagesView, preloadPage, setForeground } from '../pages'
import { currentUrl, followHistory } from './history'

export { default as AppFrame } from './AppFrame.vue'

export const frameElement = () => document.querySelector<HTMLElement>('#frame') ?? document.body

/** Converts a length in rpx to pixels (750 rpx = width of the app's frame). */
export const rpx = (length: number) => (length * systemInfo().windowWidth) / 750

/** Loads the first page's code while the phone layer starts. */
export const preloadFirstPage = () => preloadPage(currentUrl() || pagesView.tabs.value[0].path)

/** Part of the app that is loaded only on phones. */
interface PhoneApp {
  /** Starts this part. Returns the page to reopen if the system had ended the app; "" if none. */
  readonly startShell: () => string
}

/**
 * Connects the pages with the phone's back key, gestures and lock screen. Opens the page that
 * `startShell` or the browser's address names, if `isAllowed` returns true for it, or else the
 * first tab.
 */
export const startPages = async (
  isAllowed: (url: string) => boolean,
  importPhoneApp: () => Promise<PhoneApp>,
) => {
  const openAllowed = (url: string) => openLink(isAllowed(url) ? url : '')
  let start = currentUrl()

  followForeground(setForeground)
  if (Capacitor.isNativePlatform()) start = (await importPhoneApp()).startShell() || start
  await openAllowed(start)
  // The opened page may open another one at once: without an account, the home tab opens the
  // sign-in page. Wait until that has happened.
  await navigationsEnd()
  if (!Capacitor.isNativePlatform()) followHistory(openAllowed)
}
