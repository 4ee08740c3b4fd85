/** Hides the keyboard by removing the focus from the text field. */
export const hideKeyboard = () =>
  document.querySelector<HTMLElement>('input:focus, textarea:focus')?.blur()
