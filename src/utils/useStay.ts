import { report } from '@/api'
import { onUnload } from '@/kit'

/** Reports how many seconds the page stood open. */
export const useStay = (event: string) => {
  const start = Date.now()
  onUnload(() => report(event, { stay: (Date.now() - start) / 1000 }))
}
