import { report } from '@/api'
import { onUnload } from '@/kit'

/** Reports for how many seconds the page was open. */
export const useStay = (event: string) => {
  const start = Date.now()
  onUnload(() => report(event, { stay: (Date.now() - start) / 1000 }))
}
