import { computed, onScopeDispose } from 'vue'
import { onKeyboardHeight, systemInfo } from '@/kit'
import type { SharedPanels } from '@/room/panelBinding'
import { useGame } from '@/store'

/** Stores the keyboard's height. When the keyboard closes, closes the text field, too. */
export const trackKeyboardHeight = ({ close }: SharedPanels) => {
  const game = useGame()
  const stop = onKeyboardHeight((height) => {
    game.setInputHeight(height)
    if (height <= 0) close('messageInput')
  })
  onScopeDispose(() => {
    stop()
    // After this, nothing updates the height: reset it for the next room.
    game.setInputHeight(0)
  })
}

/** Whether to hide the lower controls: on iOS, the open keyboard pushes them over the room. */
export const useHidesTools = () => {
  const game = useGame()
  return computed(() => systemInfo().platform === 'ios' && game.inputHeight > 0)
}
