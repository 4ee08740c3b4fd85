// The library's dialog, with its looks.
import 'vant/es/dialog/style/index'
import './question.css'

// A button that waits lets them through.
addEventListener('pointerdown', ({ target }) => {
  const buttons = (target as Element).closest('.van-dialog__footer')
  buttons?.getAnimations({ subtree: true }).forEach((wait) => (wait.currentTime = 0))
})

export { closeDialog, showDialog } from 'vant'
