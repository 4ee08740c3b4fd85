/*
 * Renders a Vant component into an unattached host element, and closes it by drawing it again with
 * `show` false, so the host is emptied only when the component reports `onClosed`.
 */
import { type Component, h, render } from 'vue'
import { addBackHandler } from './backHandlers'
import { untilTopPageChanges } from './stack'

/** Shows a pop-up of Vant above the pages. Going back or opening a page closes it. */
export const showPopUp = (popUp: Component, props: object) => {
  const host = document.createElement('div')
  let isOpen = true
  let end = () => {}
  const closed = new Promise<void>((resolve) => (end = resolve))
  const draw = (show: boolean) =>
    render(
      h(popUp, {
        teleport: '#frame',
        closeOnPopstate: false,
        'onUpdate:show': draw,
        ...props,
        show,
        onClosed() {
          isOpen = false
          removeBackHandler()
          render(null, host)
          end()
        },
      }),
      host,
    )
  const close = () => {
    // After `onClosed`, a late call such as the one on a page change must not draw into the
    // emptied host again.
    if (isOpen) draw(false)
  }
  const removeBackHandler = addBackHandler(close)
  draw(true)
  void untilTopPageChanges().then(close)
  return { close, closed }
}
