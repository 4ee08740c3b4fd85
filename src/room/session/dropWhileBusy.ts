import { readonly, ref } from 'vue'
import { whileWaiting } from '@/kit'

/**
 * Runs one step at a time: calls while a step is pending are ignored. If the step takes longer than
 * a moment, `text` tells the player what is pending. The rest of the app stays usable.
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
