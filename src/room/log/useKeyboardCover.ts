import { onScopeDispose, ref, watch } from 'vue'
import { systemInfo } from '@/kit'
import { useGame } from '@/store'

/**
 * Returns the height of the part of the page that the open keyboard covers, in px: 0 on phones that
 * shrink the page instead.
 */
export const useKeyboardCover = () => {
  const game = useGame()
  const cover = ref(0)
  let fullHeight = 0
  const measure = () => {
    const { windowHeight } = systemInfo()
    fullHeight = Math.max(fullHeight, windowHeight)
    cover.value = Math.max(0, game.inputHeight - (fullHeight - windowHeight))
  }
  watch(() => game.inputHeight, measure, { immediate: true })
  addEventListener('resize', measure)
  onScopeDispose(() => removeEventListener('resize', measure))
  return cover
}
