import { computed, onScopeDispose } from 'vue'
import { onKeyboardHeight, systemInfo } from '@/kit'
import type { SharedPanels } from '@/room/panelBinding'
import { useGame } from '@/store'

/**
 * What stands at the lower edge of a room page: the writing bar leaves with the keyboard, and
 * banners of gifts stay above the gift panel and the player's own moves.
 */
export const useBottomInset = ({ isOpen, close }: SharedPanels, moves: () => boolean) => {
  const game = useGame()
  const stop = onKeyboardHeight((height) => {
    game.setInputHeight(height)
    if (height <= 0) close('lineInput')
  })
  onScopeDispose(() => {
    stop()
    // It closes with the field, and the next room hears nothing of it.
    game.setInputHeight(0)
  })
  return {
    giftBottom: computed(
      () => `calc(${isOpen('giftsList') || moves() ? 880 : 350} * var(--rpx) + var(--safe-bottom))`,
    ),
  }
}

/** The iOS keyboard pushes the lower controls over the room: they make way for it. */
export const useHidesTools = () => {
  const game = useGame()
  return computed(() => systemInfo().platform === 'ios' && game.inputHeight > 0)
}
