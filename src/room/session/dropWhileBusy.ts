import { readonly, ref } from 'vue'
import { whileWaiting } from '@/kit'

/**
 * Steps that change the same: one goes to its end before the next, and taps meanwhile are silent. Who
 * waits longer than a moment reads for what, and may do anything else.
 */
export const dropWhileBusy = () => {
  const busy = ref(false)
  const run = async <T>(text: string, step: () => Promise<T>): Promise<T | undefined> => {
    if (busy.value) return
    busy.value = true
    try {
      return await whileWaiting(text, step(), { blocks: false })
    } finally {
      busy.value = false
    }
  }
  return { busy: readonly(busy), run }
}
