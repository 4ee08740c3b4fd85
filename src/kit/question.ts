// The library's dialog, with its looks.
import 'vant/es/dialog/style/index'

export { closeDialog, showDialog } from 'vant'
