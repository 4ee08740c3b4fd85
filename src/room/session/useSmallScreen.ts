import { onScopeDispose } from 'vue'
import { onShow, systemInfo } from '@/kit'
import { useGame } from '@/store'

const smallScreen = 650

/** Keeps the store's `screenSmall` true to the window; an open keyboard makes it small as well. */
export const useSmallScreen = () => {
  const measure = () => {
    const { platform, windowHeight } = systemInfo()
    useGame().setScreenSmall(platform !== 'ios' && windowHeight <= smallScreen)
  }
  onShow(measure)
  addEventListener('resize', measure)
  onScopeDispose(() => removeEventListener('resize', measure))
}
