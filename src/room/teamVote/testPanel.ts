/*
 * Mounts a panel in a Vue app of its own, under a root that provides a room with only an empty
 * `refreshStatus`, and replaces the body's content.
 */
import { type Component, createApp, defineComponent, h } from 'vue'
import { provideRoom, type Room } from '@/room/session/roomContext'

/** Puts a panel on a bare room page. */
export const mountPanel = (panel: Component, props: object = {}) => {
  const Page = defineComponent(() => {
    provideRoom({ refreshStatus() {} } as Room)
    return () => h(panel, props)
  })
  const app = createApp(Page)
  const page = document.createElement('div')
  page.id = 'frame'
  document.body.replaceChildren(page)
  app.mount(page)
  return { page, unmount: () => app.unmount() }
}
