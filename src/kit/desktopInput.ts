import { followKeyboard } from './frame/keyboard'
import { followMouse } from './mouse'

/** Supports mouse and keyboard, for players with a computer. */
export const followDesktopInput = () => {
  followMouse()
  followKeyboard()
}
