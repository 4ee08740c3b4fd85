/** ms */
const pause = 1000

let waiting: ReturnType<typeof setTimeout>

const forgetCaret = () => {
  if (document.activeElement?.matches('input, textarea')) return
  const selection = getSelection()
  if (selection?.type === 'None') selection.removeAllRanges()
  // The field still stands there, and may go without a word.
  else waiting = setTimeout(forgetCaret, pause)
}

/**
 * When the text field that was used last has gone, Chromium says that there is no caret, but looks for it in
 * each frame, among all elements of the page.
 */
export const followCaret = () =>
  addEventListener('focusout', () => {
    clearTimeout(waiting)
    waiting = setTimeout(forgetCaret, pause)
  })
