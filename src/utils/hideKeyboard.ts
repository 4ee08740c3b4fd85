/** Puts the keyboard away by leaving the field that has the focus. */
export const hideKeyboard = () =>
  document.querySelector<HTMLElement>('input:focus, textarea:focus')?.blur()
