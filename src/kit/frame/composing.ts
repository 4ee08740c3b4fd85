/** Whether the keyboard has uncommitted text. Storing the field would keep its page in memory. */
let isComposing = false
let isDeletingText = false
let isInputHeldBack = false

/**
 * Call before emptying the field of a text that was sent. If the page itself removes uncommitted
 * text, the keyboard stops working in WebKit: the browser has to delete it.
 */
export const deleteComposingText = (text: string) => {
  const input = document.activeElement as HTMLInputElement
  if (!text || !isComposing || input.value !== text) return
  isDeletingText = true
  input.select()
  document.execCommand('delete')
  isDeletingText = false
}

/**
 * Keeps track of uncommitted text on iPhones and Macs. After `deleteComposingText`, they send no
 * `compositionstart` for the next word, so this uses `compositionupdate`.
 */
export const followComposing = () => {
  if (!navigator.vendor.startsWith('Apple')) return
  addEventListener('compositionupdate', () => (isComposing = true), true)
  addEventListener(
    'input',
    (event) => {
      // Hide this event: WebKit deletes uncommitted text just before it inserts the chosen word.
      isInputHeldBack = (event as InputEvent).inputType === 'deleteCompositionText'
      if (isDeletingText || isInputHeldBack) event.stopImmediatePropagation()
    },
    true,
  )
  addEventListener(
    'compositionend',
    ({ target }) => {
      isComposing = false
      // No word was inserted: the player has deleted the uncommitted text.
      if (isInputHeldBack) target?.dispatchEvent(new Event('input', { bubbles: true }))
    },
    true,
  )
}
