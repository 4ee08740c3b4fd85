import { readonly, ref } from 'vue'
import { useIsOnTop } from '@/kit'
import { tellNoAnswer } from '@/server/request'

/**
 * Runs a step one at a time, however fast its button is tapped; `busy` is for the button. A step
 * rejects when a server gave no answer, which the player is told.
 *
 * The step runs to its end, whoever has left meanwhile. What it returns as a function opens, closes
 * or replaces a page, and runs only while the own page is still on top:
 *
 *     useBusy(async () => {
 *       await save()
 *       return () => navigateBack()
 *     })
 */
export const useBusy = <Args extends unknown[]>(step: (...args: Args) => Promise<unknown>) => {
  const busy = ref(false)
  const isOnTop = useIsOnTop()
  const run = async (...args: Args) => {
    if (busy.value) return
    busy.value = true
    try {
      const goOn = await step(...args)
      if (typeof goOn === 'function' && isOnTop()) await goOn()
    } catch (failure) {
      if (failure instanceof Error) console.error('a step failed', failure)
      tellNoAnswer()
    } finally {
      busy.value = false
    }
  }
  return { busy: readonly(busy), run }
}
