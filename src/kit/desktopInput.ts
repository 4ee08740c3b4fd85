import { supportKeyboard } from './frame/keyboard'
import { supportMouse } from './mouse'

/** Supports mouse and keyboard, for players with a computer. */
export const supportDesktopInput = () => {
  supportMouse()
  supportKeyboard()
}
