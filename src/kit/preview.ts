import { ImagePreview } from 'vant'
import 'vant/es/image-preview/style/index'
import { showPopUp } from './popUp'

/** Shows pictures full screen. The player or another page closes them. */
export const show = (urls: readonly string[], index = 0, onLongPress?: (index: number) => void) =>
  showPopUp(ImagePreview, {
    images: [...urls],
    startPosition: index,
    showIndex: urls.length > 1,
    closeable: true,
    onLongPress: (picture: { index: number }) => onLongPress?.(picture.index),
  })
