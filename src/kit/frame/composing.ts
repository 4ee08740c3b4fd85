/**
 * Whether the player has typed letters that the keyboard hasn't turned into a word yet: uncommitted
 * text. The text field isn't stored here: that would keep its page in memory.
 */
let isComposing = false
let isDeletingText = false
let isInputEventHidden = false

/**
 * Call before emptying a field whose text was sent. If a part of the text is uncommitted, deletes
 * the text by a browser command: in WebKit, the keyboard would stop working if the page set the
 * field's value instead.
 */
export const emptyComposingField = (text: string) => {
  const input = document.activeElement as HTMLInputElement
  if (!text || !isComposing || input.value !== text) return
  isDeletingText = true
  input.select()
  document.execCommand('delete')
  isDeletingText = false
}

/**
 * Keeps track of uncommitted text on iPhones and in Safari. Listens to `compositionupdate`, because
 * after `emptyComposingField`, WebKit sends no `compositionstart` for the next word.
 */
export const followComposing = () => {
  if (!navigator.vendor.startsWith('Apple')) return
  addEventListener('compositionupdate', () => (isComposing = true), true)
  addEventListener(
    'input',
    (event) => {
      // Hide this event from the page: WebKit has only deleted the uncommitted text, and normally
      // inserts the chosen word right after that.
      isInputEventHidden = (event as InputEvent).inputType === 'deleteCompositionText'
      if (isDeletingText || isInputEventHidden) event.stopImmediatePropagation()
    },
    true,
  )
  addEventListener(
    'compositionend',
    ({ target }) => {
      isComposing = false
      // If no word was inserted after the hidden event, the player has deleted the uncommitted
      // text: report that change to the page now.
      if (isInputEventHidden) target?.dispatchEvent(new Event('input', { bubbles: true }))
    },
    true,
  )
}
