// The library's dialog, with its looks.
import 'vant/es/dialog/style/index'
import './question.css'

// It takes the focus as it opens: the second of two quick presses must not confirm it either.
addEventListener(
  'keydown',
  (event) => {
    const question = event.target as Element
    if (event.key !== 'Enter' || !question.matches('.van-dialog')) return
    if (question.getAnimations({ subtree: true }).length) event.stopPropagation()
  },
  true,
)

export { closeDialog, showDialog } from 'vant'
