// The library's dialog, with its looks.
import 'vant/es/dialog/style/index'
import './vantDialog.css'
import { showDialog as show, type DialogOptions } from 'vant'
import { h } from 'vue'

// It takes the focus as it opens: the second of two quick presses must not confirm it either.
addEventListener(
  'keydown',
  (event) => {
    const dialog = event.target as Element
    if (event.key !== 'Enter' || !dialog.matches('.van-dialog')) return
    if (dialog.getAnimations({ subtree: true }).length) event.stopPropagation()
  },
  true,
)

/** Older iPhones see no end of a clause: they would break its line in the middle of a word. */
const breakAfterClauses = (text: string) =>
  text
    .match(/.+?(?:[，。？！](?=[\p{L}\p{N}])|$)/gsu)
    ?.flatMap((clause, index) => (index ? [h('wbr'), clause] : clause))

export const showDialog = ({ message, ...options }: DialogOptions & { message?: string }) => {
  const id = 'dialog-text'
  // The library would take the function itself for the id of the dialog's name.
  const named = { ...options, 'aria-labelledby': id }
  return show({
    ...named,
    message: message && (() => h('span', { id }, breakAfterClauses(message))),
  })
}

export { closeDialog } from 'vant'
