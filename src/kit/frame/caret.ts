/** Delay before the caret is removed, in ms: the player may be about to select a text with the mouse. */
const delay = 1000

/** Whether a mouse button is down. */
let isPressed = false

/** Removes the caret, unless a text is selected or the player is writing in a field. */
const removeCaret = () => {
  const selection = getSelection()
  const isWriting = document.activeElement?.matches('input, textarea')
  if (!isWriting && selection?.isCollapsed) selection.removeAllRanges()
}

const removeCaretLater = () => {
  setTimeout(() => {
    // If the player drags the mouse now, the selection starts at the caret.
    if (isPressed) addEventListener('mouseup', removeCaretLater, { once: true })
    else removeCaret()
  }, delay)
}

/**
 * Removes the caret after a text field has lost the focus. If the field disappears, Chromium would search
 * the whole page for the caret in each frame.
 */
export const followCaret = () => {
  addEventListener('mousedown', () => (isPressed = true))
  addEventListener('mouseup', () => (isPressed = false))
  addEventListener('focusout', removeCaretLater)
}
