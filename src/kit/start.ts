import { loadDevice } from './device'
import { loadFiles } from './files'
import { loadLaunchArguments } from './runtime'
import { loadStorage } from './storage'

/**
 * Reads all that the phone layer tells at once afterwards. Await it before anything else. What the
 * system refuses to tell stays empty.
 */
export const startKit = async () => {
  const parts = [loadDevice(), loadFiles(), loadLaunchArguments(), loadStorage()]
  for (const part of await Promise.allSettled(parts)) {
    if (part.status === 'rejected') console.warn('The phone did not answer:', part.reason)
  }
}
