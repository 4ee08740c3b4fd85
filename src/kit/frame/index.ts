import { Capacitor } from '@capacitor/core'
import { systemInfo } from '../device'
import { followForeground } from '../foreground'
import { navigationsEnd, openLink, pagesView, preloadPage, setForeground } from '../pages'
import { currentUrl, followHistory } from './history'

export { default as AppFrame } from './AppFrame.vue'

export const frameElement = () => document.querySelector<HTMLElement>('#frame') ?? document.body

/** Pixels of an rpx length (750 = width of the frame). */
export const rpx = (length: number) => (length * systemInfo().windowWidth) / 750

/** Fetches the first page's code while the phone layer starts. */
export const preloadFirstPage = () => preloadPage(currentUrl() || pagesView.tabs.value[0].path)

/** The part of the app that only phones need. */
interface PhoneApp {
  /** Gives the page on which the app was ended, if it has to come back. */
  readonly startShell: () => string
}

/**
 * Connects the pages with the phone's back key, gestures and foreground, and opens the first one: a
 * link's, if it `admits` that link, else the first tab.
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
  // It may lead on at once: the home tab sends whoever is signed out to the sign-in page.
  await navigationsEnd()
  if (!Capacitor.isNativePlatform()) followHistory(openAllowed)
}
