/*
 * Mounts a panel in an app of its own, below a page that provides the room's actions as stubs,
 * which `room` can override.
 */
import { type Component, createApp, defineComponent, h, shallowRef } from 'vue'
import { provideRoom, type Room } from '@/room/session/roomContext'

/** Mounts a panel on an empty room page. */
export const mountPanel = (panel: Component, props: object = {}, room: Partial<Room> = {}) => {
  const exposed = shallowRef<unknown>()
  const Page = defineComponent(() => {
    provideRoom({
      refreshStatus: async () => {},
      refreshAll: async () => {},
      leadsBack: () => true,
      ...room,
    })
    return () => h(panel, { ...props, ref: exposed })
  })
  const app = createApp(Page)
  const page = document.createElement('div')
  page.id = 'frame'
  document.body.replaceChildren(page)
  app.mount(page)
  // Read after mounting, because Vue fills the ref only then.
  return { page, panel: exposed.value, unmount: () => app.unmount() }
}
