import { readonly, ref } from 'vue'
import { useIsOnTop } from '@/kit'
import { toastNoReply } from '@/server/request'

/**
 * Returns `run`, which runs a step and ignores further taps until it has ended, and `busy` for the
 * button. If the step rejects, shows a toast that no reply has arrived.
 *
 * The step runs to its end even if the player leaves the page. If it opens, closes or replaces a
 * page, it must return a function that does so. That runs only if the player is still on this page:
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
      if (failure instanceof Error) console.error('an action has failed', failure)
      toastNoReply()
    } finally {
      busy.value = false
    }
  }
  return { busy: readonly(busy), run }
}
