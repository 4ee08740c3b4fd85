import { onScopeDispose } from 'vue'
import { onShow, systemInfo } from '@/kit'
import { useGame } from '@/store'

const smallScreen = 650

/** Keeps `screenSmall` up to date: false on iPhones; elsewhere, a keyboard can make it true. */
export const useSmallScreen = () => {
  const measure = () => {
    const { platform, windowHeight } = systemInfo()
    useGame().setScreenSmall(platform !== 'ios' && windowHeight <= smallScreen)
  }
  onShow(measure)
  addEventListener('resize', measure)
  onScopeDispose(() => removeEventListener('resize', measure))
}
