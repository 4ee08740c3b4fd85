/** Delay before the caret is removed, in ms: the player may be about to select text. */
const delay = 1000

/** Whether a mouse button is down. */
let isMouseDown = false

/** Removes the caret, unless a text is selected or the player is writing in a field. */
const removeCaret = () => {
  const selection = getSelection()
  const isWriting = document.activeElement?.matches('input, textarea')
  if (!isWriting && selection?.isCollapsed) selection.removeAllRanges()
}

const removeCaretLater = () => {
  setTimeout(() => {
    // Keep the caret while the mouse button is down: the player may be selecting text, and the
    // selection starts at the caret.
    if (isMouseDown) addEventListener('mouseup', removeCaretLater, { once: true })
    else removeCaret()
  }, delay)
}

/**
 * Removes the caret after a text field has lost the focus. Otherwise, if the field disappears,
 * Chromium searches the whole page for the caret in each frame.
 */
export const followCaret = () => {
  addEventListener('mousedown', () => (isMouseDown = true))
  addEventListener('mouseup', () => (isMouseDown = false))
  addEventListener('focusout', removeCaretLater)
}
