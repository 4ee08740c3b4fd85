import { followNativeShell } from '@/kit'
import { leftPage } from './leftPage'

/** Starts what only the phone app needs. Returns the page to open; "" = the normal first page. */
export const startShell = () => {
  followNativeShell()
  return leftPage()
}
