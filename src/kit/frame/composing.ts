/** Letters wait until the player chooses a word for them. Who noted the field would keep its page in memory. */
let isComposing = false
let isDeletingText = false
let isInputHeldBack = false

/**
 * Before a page empties the field that holds a sent text. WebKit keeps pointing at waiting letters that
 * a page takes away, and the keyboard writes nothing more: the browser itself has to delete them.
 */
export const deleteComposingText = (text: string) => {
  const input = document.activeElement as HTMLInputElement
  if (!text || !isComposing || input.value !== text) return
  isDeletingText = true
  input.select()
  document.execCommand('delete')
  isDeletingText = false
}

/** The keyboards of iPhones and Macs. After `deleteComposingText` no `compositionstart` tells of a word. */
export const followComposing = () => {
  if (!navigator.vendor.startsWith('Apple')) return
  addEventListener('compositionupdate', () => (isComposing = true), true)
  addEventListener(
    'input',
    (event) => {
      // The letters go before the chosen word comes: the field only seems to be empty.
      isInputHeldBack = (event as InputEvent).inputType === 'deleteCompositionText'
      if (isDeletingText || isInputHeldBack) event.stopImmediatePropagation()
    },
    true,
  )
  addEventListener(
    'compositionend',
    ({ target }) => {
      isComposing = false
      // No word has come: the player has deleted his letters.
      if (isInputHeldBack) target?.dispatchEvent(new Event('input', { bubbles: true }))
    },
    true,
  )
}
