import { readonly, ref } from 'vue'

/** Runs a step one at a time, however fast its button is tapped; `busy` is for the button. */
export const useBusy = <Args extends unknown[]>(step: (...args: Args) => Promise<unknown>) => {
  const busy = ref(false)
  const run = async (...args: Args) => {
    if (busy.value) return
    busy.value = true
    try {
      await step(...args)
    } finally {
      busy.value = false
    }
  }
  return { busy: readonly(busy), run }
}
