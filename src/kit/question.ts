// The library's dialog, with its looks.
import 'vant/es/dialog/style/index'
import './question.css'

export { closeDialog, showDialog } from 'vant'
