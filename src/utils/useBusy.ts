import { readonly, ref } from 'vue'
import { tellNoAnswer } from '@/server/request'

/**
 * Runs a step one at a time, however fast its button is tapped; `busy` is for the button. A step
 * rejects when a server gave no answer, which the player is told.
 */
export const useBusy = <Args extends unknown[]>(step: (...args: Args) => Promise<unknown>) => {
  const busy = ref(false)
  const run = async (...args: Args) => {
    if (busy.value) return
    busy.value = true
    try {
      await step(...args)
    } catch (failure) {
      if (failure instanceof Error) console.error('a step failed', failure)
      tellNoAnswer()
    } finally {
      busy.value = false
    }
  }
  return { busy: readonly(busy), run }
}
