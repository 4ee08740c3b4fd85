/** Who leaves a field with a mouse may be about to select a text. ms */
const pause = 1000

/** Where nothing is selected, or only in a field, which keeps that for the next time. */
const forgetCaret = () => {
  const selection = getSelection()
  const isWriting = document.activeElement?.matches('input, textarea')
  if (!isWriting && selection?.isCollapsed) selection.removeAllRanges()
}

/**
 * Chromium looks for the caret of a text field that has gone in each frame, among all elements of the
 * page, and tells nobody that it has gone.
 */
export const followCaret = () => addEventListener('focusout', () => setTimeout(forgetCaret, pause))
