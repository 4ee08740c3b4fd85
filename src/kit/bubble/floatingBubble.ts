import { createApp } from 'vue'
import { frameElement } from '../frame'
import { lazy } from '../lazy'

const FloatingBubble = lazy(() => import('./FloatingBubble.vue'))

export interface BubbleHandlers {
  click?: () => void
  /** Called when the player taps the bubble's ×. The bubble stays until `hide` is called. */
  jieshuClick?: () => void
}

/** Shows a minimised room as a bubble above all pages. The player can drag it to either side. */
export const floatingBubble = (
  { logo, title }: { logo: string; title: string },
  { click, jieshuClick }: BubbleHandlers = {},
) => {
  const host = document.createElement('div')
  const app = createApp(FloatingBubble, { logo, title, onOpen: click, onEnd: jieshuClick })
  app.mount(host)
  frameElement().append(host)
  let shown = true
  return {
    hide() {
      if (!shown) return
      shown = false
      app.unmount()
      host.remove()
    },
  }
}
