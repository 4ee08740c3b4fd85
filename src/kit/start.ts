import { Capacitor } from '@capacitor/core'
import { loadDevice } from './device'
import { loadFiles } from './files'
import { loadPushClientId } from './pushId'
import { loadLaunchArguments } from './runtime'
import { loadStorage } from './storage'

/**
 * Reads all that the phone layer tells at once afterwards. Await it before anything else. What the
 * system refuses to tell stays empty.
 */
export const startKit = async ({ usePushService = false } = {}) => {
  const files = loadFiles()
  const parts = [
    // Before the launch arguments, which are taken out of the address that it reads.
    loadDevice(),
    // A browser's files are many and may come later.
    Capacitor.isNativePlatform() && files,
    loadLaunchArguments(),
    loadPushClientId(usePushService),
    loadStorage(),
  ]
  for (const part of await Promise.allSettled(parts)) {
    if (part.status === 'rejected') console.warn('The phone did not answer:', part.reason)
  }
}
