import { followNativeShell } from '@/kit'
import { leftPage } from './leftPage'

/** What only the phone shells have and need. Gives the page on which they start, if it isn't the first. */
export const startShell = () => {
  followNativeShell()
  return leftPage()
}
