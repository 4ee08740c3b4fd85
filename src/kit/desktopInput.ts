import { followKeyboard } from './frame/keyboard'
import { followMouse } from './mouse'

/** A player at a desk has a mouse and a keyboard in place of fingers. */
export const followDesktopInput = () => {
  followMouse()
  followKeyboard()
}
