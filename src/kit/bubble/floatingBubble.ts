import { createApp } from 'vue'
import { frameElement } from '../frame'
import { lazy } from '../lazy'

const FloatingBubble = lazy(() => import('./FloatingBubble.vue'))

export interface BubbleHandlers {
  click?: () => void
  /** The mark that closes the room behind the bubble; the bubble stays until `hide`. */
  jieshuClick?: () => void
}

/** Floats above all pages until it is hidden; the player can drag it to either side. */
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
