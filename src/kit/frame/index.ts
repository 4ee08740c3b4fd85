import { App as Shell } from '@capacitor/app'
import { Capacitor } from '@capacitor/core'
import { openFirstPage, pagesView, preloadPage, pressBack, reLaunch, setForeground } from '../pages'
import { watch } from 'vue'
import { quitApp } from '../runtime'

export { default as AppFrame } from './AppFrame.vue'

export const frameElement = () => document.querySelector<HTMLElement>('#frame') ?? document.body

/** Pixels of an rpx length (750 = width of the frame). */
export const rpx = (length: number) => (length * frameElement().clientWidth) / 750

const address = () => location.hash.slice(1)
const hashOf = (url = '') => `#${url.replace(/^\/?/, '/')}`

/**
 * The browser's address follows the top page, and its back button is the phone's back key: the
 * history holds one entry below the shown one, and arriving there means "back".
 */
const followHistory = () => {
  const mark = (state: 'below' | 'top') => ({ morvanti: state })
  if (history.state?.morvanti !== 'top') {
    history.replaceState(mark('below'), '')
    history.pushState(mark('top'), '')
  }
  watch(
    () => pagesView.top.value?.url,
    (url) => url && history.replaceState(mark('top'), '', hashOf(url)),
    { immediate: true },
  )
  addEventListener('popstate', ({ state }) => {
    if (state?.morvanti === 'below') {
      if (pressBack('backbutton'))
        history.pushState(mark('top'), '', hashOf(pagesView.top.value?.url))
      else history.back()
    } else if (!state) {
      // The player typed or followed another address.
      const url = address()
      history.replaceState(mark('top'), '')
      void reLaunch(url)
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

/** Connects the pages with the phone's back key, gestures and foreground, and opens the first one. */
export const startPages = async () => {
  if (Capacitor.isNativePlatform()) {
    void Shell.addListener('backButton', () => pressBack('backbutton') || quitApp())
    void Shell.addListener('appStateChange', ({ isActive }) => setForeground(isActive))
    if (Capacitor.getPlatform() === 'ios') followEdgeSwipe(frameElement())
  } else {
    document.addEventListener('visibilitychange', () => setForeground(!document.hidden))
  }
  await openFirstPage(address())
  if (!Capacitor.isNativePlatform()) followHistory()
}
