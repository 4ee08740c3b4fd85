import { App as Shell } from '@capacitor/app'
import { Capacitor } from '@capacitor/core'
import { watch } from 'vue'
import { systemInfo } from '../device'
import { followForeground } from '../foreground'
import {
  navigationsEnd,
  openLink,
  pagesView,
  preloadPage,
  pressBack,
  setForeground,
} from '../pages'
import { quitApp } from '../runtime'
import { colourSystemBars } from '../screen'
import { address, followHistory } from './history'

export { default as AppFrame } from './AppFrame.vue'

export const frameElement = () => document.querySelector<HTMLElement>('#frame') ?? document.body

/** Pixels of an rpx length (750 = width of the frame). */
export const rpx = (length: number) => (length * systemInfo().windowWidth) / 750

const followEdgeSwipe = (frame: HTMLElement) => {
  let start: Touch | undefined
  frame.addEventListener(
    'touchstart',
    ({ touches }) => (start = touches[0].clientX < 24 ? touches[0] : undefined),
    { passive: true },
  )
  frame.addEventListener('touchend', ({ changedTouches: [end] }) => {
    const far = start && end.clientX - start.clientX > frame.clientWidth / 3
    if (far && pagesView.top.value?.backSwipe) pressBack('navigateBack')
    start = undefined
  })
}

/** Fetches the first page's code while the phone layer starts. */
export const preloadFirstPage = () => preloadPage(address() || pagesView.tabs.value[0].path)

/**
 * Connects the pages with the phone's back key, gestures and foreground, and opens the first one: a
 * link's, if it `admits` that link, else the first tab.
 */
export const startPages = async (admits: (url: string) => boolean) => {
  const follow = (url: string) => openLink(admits(url) ? url : '')

  if (Capacitor.isNativePlatform()) {
    void Shell.addListener('backButton', () => pressBack('backbutton') || quitApp())
    if (Capacitor.getPlatform() === 'ios') followEdgeSwipe(frameElement())
    watch(pagesView.top, (page) => {
      const { night, barColor, darkTop } = page!.spec
      colourSystemBars(!!(night || barColor || darkTop))
    })
  }
  followForeground(setForeground)
  await follow(address())
  // It may lead on at once: the home tab sends whoever is signed out to the sign-in page.
  await navigationsEnd()
  if (!Capacitor.isNativePlatform()) followHistory(follow)
}
