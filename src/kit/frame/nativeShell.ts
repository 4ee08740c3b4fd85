import { App } from '@capacitor/app'
import { Capacitor } from '@capacitor/core'
import { watch } from 'vue'
import { pagesView, pressBack } from '../pages'
import { quitApp } from '../runtime'
import { colourSystemBars } from '../screen'
import { frameElement } from '.'
import { followFullHeight } from './fullHeight'

const followEdgeSwipe = (frame: HTMLElement) => {
  let start: Touch | undefined
  frame.addEventListener(
    'touchstart',
    ({ touches }) => (start = touches[0].clientX < 24 ? touches[0] : undefined),
    { passive: true },
  )
  frame.addEventListener('touchend', ({ changedTouches: [end] }) => {
    const isLongSwipe = start && end.clientX - start.clientX > frame.clientWidth / 3
    if (isLongSwipe && pagesView.top.value?.backSwipe) pressBack('navigateBack')
    start = undefined
  })
}

/**
 * Handles what only phone apps need: going back by key or gesture, the colours of the system bars,
 * and the app's height while the keyboard is open.
 */
export const followNativeShell = () => {
  followFullHeight()
  void App.addListener('backButton', () => pressBack('backbutton') || quitApp())
  if (Capacitor.getPlatform() === 'ios') followEdgeSwipe(frameElement())
  watch(pagesView.top, (page) => {
    const { night, barColor, darkTop } = page!.spec
    colourSystemBars(!!(night || barColor || darkTop))
  })
}
