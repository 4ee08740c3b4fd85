import { App as Shell } from '@capacitor/app'
import { Capacitor } from '@capacitor/core'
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
import { watch } from 'vue'
import { followMouse } from '../mouse'
import { quitApp } from '../runtime'
import { colourSystemBars } from '../screen'
import { followKeyboard } from './keyboard'

export { default as AppFrame } from './AppFrame.vue'

export const frameElement = () => document.querySelector<HTMLElement>('#frame') ?? document.body

/** Pixels of an rpx length (750 = width of the frame). */
export const rpx = (length: number) => (length * systemInfo().windowWidth) / 750

interface Mark {
  readonly morvanti: 'below' | 'top'
  /** The shown page, where the address doesn't tell all of it. */
  readonly url?: string
}

const mark = () => history.state as Mark | null
const address = () => mark()?.url ?? location.hash.slice(1)

/** A history entry with the address of the shown page. */
const entry = (morvanti: Mark['morvanti']): [Mark, string, string] => {
  const { url = '', spec } = pagesView.top.value ?? {}
  const [path] = url.split('?')
  const hidden = spec?.secretQuery && path !== url
  const shown = hidden ? path : url
  return [{ morvanti, ...(hidden && { url }) }, '', `#${shown.replace(/^\/?/, '/')}`]
}

/**
 * The browser's address follows the top page, and its back button is the phone's back key: the
 * history holds one entry below the shown one, and arriving there means "back".
 */
const followHistory = (follow: (url: string) => void) => {
  if (mark()?.morvanti !== 'top') {
    history.replaceState(...entry('below'))
    history.pushState(...entry('top'))
  }
  watch(
    () => pagesView.top.value?.url,
    (url) => url && history.replaceState(...entry('top')),
    { immediate: true },
  )
  let asked: string | undefined
  addEventListener('popstate', () => {
    if (mark()?.morvanti === 'below') {
      // It still has the address of an earlier page, which a reload or a step forward would open.
      history.replaceState(...entry('below'))
      if (pressBack('backbutton')) return history.pushState(...entry('top'))
      history.back()
      // Still here: there is nothing before the app.
      setTimeout(() => mark()?.morvanti === 'below' && history.pushState(...entry('top')), 500)
    } else if (!mark()) {
      // The player typed or followed another address. It opens from the entry of the shown page.
      asked = address()
      history.back()
    } else if (asked !== undefined) {
      follow(asked)
      asked = undefined
    } else {
      history.replaceState(...entry('top'))
    }
  })
}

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
  followMouse()
  followKeyboard()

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
