import { Capacitor } from '@capacitor/core'
import { loadDevice } from './device'
import { loadFiles } from './files'
import { loadPushClientId } from './pushId'
import { loadLaunchArguments } from './runtime'
import { loadStorage } from './storage'

/**
 * Loads all data that other functions of the phone layer return without waiting. Await this first.
 * Data that the system doesn't provide stay empty.
 */
export const startKit = async ({ usePushService = false } = {}) => {
  const files = loadFiles()
  const parts = [
    // Must start before `loadLaunchArguments`, which removes the query that `loadDevice` reads.
    loadDevice(),
    // Browsers may have many files, and needn't wait for them.
    Capacitor.isNativePlatform() && files,
    loadLaunchArguments(),
    loadPushClientId(usePushService),
    loadStorage(),
  ]
  for (const part of await Promise.allSettled(parts)) {
    if (part.status === 'rejected')
      console.warn('The phone could not provide some data:', part.reason)
  }
}
