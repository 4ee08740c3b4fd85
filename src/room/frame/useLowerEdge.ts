import { computed, onScopeDispose } from 'vue'
import { onKeyboardHeight } from '@/kit'
import { useGame } from '@/store'

interface Panels<Name extends string> {
  readonly isOpen: (name: Name) => boolean
  readonly close: (name: Name) => void
}

/**
 * What stands at the lower edge of a room page: the writing bar leaves with the keyboard, and
 * banners of gifts stay above the gift panel.
 */
export const useLowerEdge = <Name extends string>(
  { isOpen, close }: Panels<Name | 'giftsList'>,
  writingBar: Name,
) => {
  const game = useGame()
  onScopeDispose(
    onKeyboardHeight((height) => {
      game.setInputHeight(height)
      if (height <= 0) close(writingBar)
    }),
  )
  return {
    giftBottom: computed(
      () => `calc(${isOpen('giftsList') ? 880 : 350} * var(--rpx) + var(--safe-bottom))`,
    ),
  }
}
