import { ImagePreview } from 'vant'
import { h, render } from 'vue'
import 'vant/es/image-preview/style/index'
import { coverPages } from './covers'
import { topPageGoes } from './stack'

/** Shows pictures full screen, until another page opens. */
export const show = (urls: readonly string[], index = 0, onLongPress?: (index: number) => void) => {
  const host = document.createElement('div')
  let isOpen = true
  const draw = (show: boolean) =>
    render(
      h(ImagePreview, {
        show,
        images: [...urls],
        startPosition: index,
        showIndex: urls.length > 1,
        closeable: true,
        closeOnPopstate: false,
        teleport: '#frame',
        onLongPress: (picture: { index: number }) => onLongPress?.(picture.index),
        'onUpdate:show': draw,
        onClosed: () => {
          isOpen = false
          uncover()
          render(null, host)
        },
      }),
      host,
    )
  const uncover = coverPages(() => draw(false))
  draw(true)
  void topPageGoes().then(() => isOpen && draw(false))
}
