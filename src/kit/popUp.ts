import { type Component, h, render } from 'vue'
import { coverPages } from './covers'
import { topPageGoes } from './stack'

/** Draws a pop-up of the library over the pages. The back key closes it, and so does another page. */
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
          uncover()
          render(null, host)
          end()
        },
      }),
      host,
    )
  const close = () => {
    if (isOpen) draw(false)
  }
  const uncover = coverPages(close)
  draw(true)
  void topPageGoes().then(close)
  return { close, closed }
}
