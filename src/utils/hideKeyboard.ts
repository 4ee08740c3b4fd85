/** Puts the keyboard away by leaving the field that has the focus. */
export const hideKeyboard = () => {
  if (document.activeElement instanceof HTMLElement) document.activeElement.blur()
}
