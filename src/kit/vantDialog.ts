// Vant's dialog with its styles, changed for this app.
import 'vant/es/dialog/style/index'
import './vantDialog.css'
import { showDialog as show, type DialogOptions } from 'vant'
import { h } from 'vue'

// The open dialog has the focus. Ignore Enter at first: it may be a quick second press.
addEventListener(
  'keydown',
  (event) => {
    const dialog = event.target as Element
    if (event.key !== 'Enter' || !dialog.matches('.van-dialog')) return
    if (dialog.getAnimations({ subtree: true }).length) event.stopPropagation()
  },
  true,
)

/** Allows a line break after each clause: older iPhones would break the line within a word. */
const breakAfterClauses = (text: string) =>
  text
    .match(/.+?(?:[，。？！](?=[\p{L}\p{N}])|$)/gsu)
    ?.flatMap((clause, index) => (index ? [h('wbr'), clause] : clause))

export const showDialog = ({ message, ...options }: DialogOptions & { message?: string }) => {
  const id = 'dialog-text'
  // Let screen readers use the text as the dialog's name. Vant would use `title` or `message`, but
  // `message` is a function here.
  const named = { ...options, 'aria-labelledby': id }
  return show({
    ...named,
    message: message && (() => h('span', { id }, breakAfterClauses(message))),
  })
}

export { closeDialog } from 'vant'
